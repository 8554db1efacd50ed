-- Answers of the last day, for requests that come again because their answer was lost; see kept_answers.ts.
CREATE TABLE IF NOT EXISTS kept_answer (
  deed TEXT PRIMARY KEY,
  answer TEXT NOT NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS kept_answer_date ON kept_answer (create_date);
