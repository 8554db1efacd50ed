-- Links with which an administrator invites another one to the school. Each works once, for the invited address.
CREATE TABLE IF NOT EXISTS admin_invite (
  token_hash TEXT PRIMARY KEY,
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  inviter_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  email TEXT NOT NULL COLLATE NOCASE,
  expire_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS admin_invite_org ON admin_invite (org_id);
CREATE INDEX IF NOT EXISTS admin_invite_inviter ON admin_invite (inviter_id);
