-- Every granted upload. The bytes lie in the folder "files" under the same name.
CREATE TABLE IF NOT EXISTS stored_file (
  name TEXT PRIMARY KEY,
  person_id TEXT REFERENCES person ON DELETE SET NULL,
  class_id TEXT REFERENCES class ON DELETE SET NULL,
  grant_date REAL NOT NULL,
  -- Null until all bytes have arrived.
  size INTEGER,
  -- Set once a post or a person shows the file: from then on it can't be replaced.
  is_held INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS stored_file_class ON stored_file (class_id) WHERE class_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS stored_file_person ON stored_file (person_id) WHERE person_id IS NOT NULL;
