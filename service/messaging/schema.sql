CREATE TABLE IF NOT EXISTS conversation (
  conversation_id TEXT PRIMARY KEY,
  -- Authors may be gone: what they wrote stays with those who read it.
  author_id TEXT NOT NULL,
  label TEXT,
  -- An announcement: only its owners write.
  is_closed_to_group INTEGER NOT NULL DEFAULT 0,
  replies_enabled INTEGER NOT NULL DEFAULT 1,
  create_date REAL NOT NULL
);

CREATE TABLE IF NOT EXISTS conversation_person (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  is_owner INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (conversation_id, person_id)
);
CREATE INDEX IF NOT EXISTS conversation_person_person ON conversation_person (person_id);

-- Whole classes as recipients: everybody who has one of the roles in the class, also those who come later.
CREATE TABLE IF NOT EXISTS conversation_class (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  -- JSON list of "STUDENT", "FAMILY" and "TEACHER".
  roles TEXT NOT NULL,
  PRIMARY KEY (conversation_id, class_id)
);
CREATE INDEX IF NOT EXISTS conversation_class_class ON conversation_class (class_id);

CREATE TABLE IF NOT EXISTS message (
  number INTEGER PRIMARY KEY,
  message_id TEXT NOT NULL UNIQUE,
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  author_id TEXT NOT NULL,
  content TEXT NOT NULL,
  -- The name that the sender's page gave it, by which a message that was sent twice is known.
  temp_id TEXT,
  create_date REAL NOT NULL,
  last_updated REAL NOT NULL,
  is_removed INTEGER NOT NULL DEFAULT 0,
  UNIQUE (conversation_id, author_id, temp_id)
);

CREATE TABLE IF NOT EXISTS conversation_read (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  last_seen_number INTEGER NOT NULL,
  seen_date REAL NOT NULL,
  PRIMARY KEY (conversation_id, person_id)
);
