CREATE TABLE IF NOT EXISTS session (
  session_id TEXT PRIMARY KEY,
  token_hash TEXT NOT NULL UNIQUE,
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  is_lti INTEGER NOT NULL DEFAULT 0,
  user_agent TEXT,
  create_date REAL NOT NULL,
  last_used REAL NOT NULL
);
