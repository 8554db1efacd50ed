-- The files that staff have sent to change records, for whoever looks into what went wrong.
CREATE TABLE IF NOT EXISTS staff_csv (
  csv_key TEXT PRIMARY KEY,
  -- Stored files, which go after a day; the input as soon as all is imported.
  input TEXT NOT NULL,
  output TEXT
);
