-- Answers of the last day, for requests that come again because their answer was lost; see kept_answers.ts.
CREATE TABLE IF NOT EXISTS kept_answer (
  deed TEXT PRIMARY KEY,
  -- A person, a class or, of visitors, an address.
  asker TEXT NOT NULL DEFAULT '',
  -- What the request said, as a hash.
  content TEXT NOT NULL DEFAULT '',
  answer TEXT NOT NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS kept_answer_date ON kept_answer (create_date);
CREATE INDEX IF NOT EXISTS kept_answer_asker ON kept_answer (asker, create_date);
