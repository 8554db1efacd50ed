-- Rosters that schools have sent. The newest file of each school is kept, without its passwords.
CREATE TABLE IF NOT EXISTS roster_import (
  import_id TEXT PRIMARY KEY,
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  create_date REAL NOT NULL,
  -- Empty once a newer file has come.
  csv_name TEXT NOT NULL,
  -- "arriving" until all steps are kept, "ready" while they are taken, "done" or "failed".
  state TEXT NOT NULL DEFAULT 'arriving'
);
CREATE INDEX IF NOT EXISTS roster_import_org ON roster_import (org_id, create_date);
CREATE INDEX IF NOT EXISTS roster_import_file ON roster_import (csv_name);
CREATE TRIGGER IF NOT EXISTS roster_file_replaced AFTER UPDATE OF csv_name ON roster_import
WHEN old.csv_name != '' BEGIN
  INSERT INTO unused_file (name) VALUES (old.csv_name) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE TRIGGER IF NOT EXISTS roster_file_removed AFTER DELETE ON roster_import WHEN old.csv_name != '' BEGIN
  INSERT INTO unused_file (name) VALUES (old.csv_name) ON CONFLICT DO UPDATE SET remove_date = 0;
END;

-- What an import has to do, as JSON, so that a restart goes on where the last one stopped.
CREATE TABLE IF NOT EXISTS roster_step (
  import_id TEXT NOT NULL REFERENCES roster_import ON DELETE CASCADE,
  position INTEGER NOT NULL,
  step TEXT NOT NULL,
  is_done INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (import_id, position)
) WITHOUT ROWID;

-- Files with skills, each imported once.
CREATE TABLE IF NOT EXISTS skills_upload (
  csv_s3_id TEXT PRIMARY KEY,
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  create_date REAL NOT NULL,
  is_valid INTEGER NOT NULL,
  import_date REAL
);
CREATE INDEX IF NOT EXISTS skills_upload_person ON skills_upload (person_id);
CREATE INDEX IF NOT EXISTS skills_upload_org ON skills_upload (org_id);

-- Older imports have told accounts at Google from others, which nobody asks of a class.
UPDATE class SET settings = json_set(settings, '$.student_sign_in_mode_v2', 'google')
  WHERE json_extract(settings, '$.student_sign_in_mode_v2') = 'email';
