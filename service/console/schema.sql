-- First-use hints that a person has seen.
CREATE TABLE IF NOT EXISTS seen_hint (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  hint TEXT NOT NULL,
  PRIMARY KEY (person_id, hint)
);

-- Visits through the links of mails.
CREATE TABLE IF NOT EXISTS email_click (
  click_id INTEGER PRIMARY KEY,
  person_id TEXT,
  click_info TEXT NOT NULL,
  create_date REAL NOT NULL
);
