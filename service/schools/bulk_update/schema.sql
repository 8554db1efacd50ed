-- The files that schools have sent to change many records at once. Each is imported once.
CREATE TABLE IF NOT EXISTS bulk_upload (
  csv_s3_id TEXT PRIMARY KEY,
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  model_type TEXT NOT NULL,
  create_date REAL NOT NULL,
  -- Comes with the preview, as JSON: what the administrator has seen of each row that changes something.
  seen_changes TEXT,
  -- How many rows it has refused.
  refused_rows INTEGER NOT NULL DEFAULT 0,
  import_date REAL
);
CREATE INDEX IF NOT EXISTS bulk_upload_person ON bulk_upload (person_id);
CREATE INDEX IF NOT EXISTS bulk_upload_org ON bulk_upload (org_id);
