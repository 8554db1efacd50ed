-- Visits through the links of mails.
CREATE TABLE IF NOT EXISTS email_click (
  click_id INTEGER PRIMARY KEY,
  person_id TEXT,
  click_info TEXT NOT NULL,
  create_date REAL NOT NULL
);
