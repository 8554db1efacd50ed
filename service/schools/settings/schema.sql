-- Links with which an administrator invites another one to the school. Each works once, for the invited address: see
-- people/colleague_invites.ts.
CREATE TABLE IF NOT EXISTS admin_invite (
  token_hash TEXT PRIMARY KEY,
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  inviter_id TEXT REFERENCES person ON DELETE SET NULL,
  email TEXT NOT NULL COLLATE NOCASE,
  -- 0 for links to copy.
  is_mailed INTEGER NOT NULL DEFAULT 0,
  create_date REAL NOT NULL DEFAULT 0,
  expire_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS admin_invite_org ON admin_invite (org_id);
CREATE INDEX IF NOT EXISTS admin_invite_inviter ON admin_invite (inviter_id);
