-- Links with which a teacher invites another one to the class. Each works once.
CREATE TABLE IF NOT EXISTS coteacher_invite (
  token_hash TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  inviter_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  expire_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS coteacher_invite_inviter ON coteacher_invite (inviter_id);
CREATE INDEX IF NOT EXISTS coteacher_invite_class ON coteacher_invite (class_id);
