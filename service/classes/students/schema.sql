-- Codes with which students sign in at home. They are printed once and kept as hashes only.
CREATE TABLE IF NOT EXISTS home_code (
  code_hash TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS home_code_person ON home_code (person_id);
