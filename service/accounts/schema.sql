CREATE TABLE IF NOT EXISTS consent (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  consent TEXT NOT NULL,
  give_date REAL NOT NULL,
  PRIMARY KEY (person_id, consent)
);

-- Teachers who invite teachers.
CREATE TABLE IF NOT EXISTS teacher_invite (
  invite_id TEXT PRIMARY KEY,
  external_id TEXT NOT NULL UNIQUE,
  inviter_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  email TEXT NOT NULL,
  first_name TEXT NOT NULL DEFAULT '',
  last_name TEXT NOT NULL DEFAULT '',
  click_count INTEGER NOT NULL DEFAULT 0,
  person_id TEXT REFERENCES person ON DELETE SET NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS teacher_invite_inviter ON teacher_invite (inviter_id);
