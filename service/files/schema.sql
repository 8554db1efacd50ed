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

-- Files to remove from the disk unless something still holds them, see unused_files.ts.
CREATE TABLE IF NOT EXISTS unused_file (
  name TEXT PRIMARY KEY,
  remove_date REAL NOT NULL DEFAULT 0
);

-- Whatever shows a file has a line here, and a trigger that notes the file when it lets go of it. People and classes may
-- have no picture, or one of our icons.
CREATE VIEW IF NOT EXISTS held_file AS
  SELECT name, held_by, item_id FROM item_file
  UNION ALL SELECT name, held_by, NULL FROM activity_file
  UNION ALL SELECT photo, person_id, NULL FROM person
  UNION ALL SELECT json_extract(settings, '$.icon'), class_id, NULL FROM class
  UNION ALL SELECT header_image, blog_id, NULL FROM blog
  UNION ALL SELECT csv_name, org_id, NULL FROM roster_import;
