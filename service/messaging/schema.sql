CREATE TABLE IF NOT EXISTS conversation (
  conversation_id TEXT PRIMARY KEY,
  -- Authors may be gone: what they wrote stays with those who read it.
  author_id TEXT NOT NULL,
  label TEXT,
  -- An announcement: only its owners write.
  is_closed_to_group INTEGER NOT NULL DEFAULT 0,
  -- 0: somebody has archived it.
  replies_enabled INTEGER NOT NULL DEFAULT 1,
  -- 0 until the first message is sent. Before, only the author sees it.
  has_begun INTEGER NOT NULL DEFAULT 1,
  -- The name that the author's page gave its first message, by which a conversation that was started twice is known.
  first_temp_id TEXT,
  create_date REAL NOT NULL,
  -- When the newest message was sent. No two conversations share the moment.
  last_updated REAL NOT NULL DEFAULT 0,
  last_number INTEGER NOT NULL DEFAULT 0,
  message_count INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS conversation_updated ON conversation (last_updated);
CREATE INDEX IF NOT EXISTS conversation_archived ON conversation (conversation_id) WHERE replies_enabled = 0;
CREATE UNIQUE INDEX IF NOT EXISTS conversation_started ON conversation (author_id, first_temp_id);

CREATE TABLE IF NOT EXISTS conversation_person (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  is_owner INTEGER NOT NULL DEFAULT 0,
  -- 0 once they have left the class or school, or their class is archived: then they keep what was said until others write on.
  can_view INTEGER NOT NULL DEFAULT 1,
  -- For whoever took it over with a class, and loses it with that: the last message that was settled by then.
  settled_number INTEGER,
  -- 1 once a colleague has let them back in after that: they keep it from then on.
  is_let_back INTEGER,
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
  item_id TEXT REFERENCES item ON DELETE SET NULL,
  -- The message that it answers privately.
  linked_message_id TEXT,
  create_date REAL NOT NULL,
  last_updated REAL NOT NULL,
  is_removed INTEGER NOT NULL DEFAULT 0,
  removed_by TEXT,
  UNIQUE (conversation_id, author_id, temp_id)
);
CREATE INDEX IF NOT EXISTS message_conversation ON message (conversation_id, number);
CREATE INDEX IF NOT EXISTS message_item ON message (item_id) WHERE item_id IS NOT NULL;

-- What edited messages said before.
CREATE TABLE IF NOT EXISTS message_version (
  message_id TEXT NOT NULL REFERENCES message (message_id) ON DELETE CASCADE,
  version INTEGER NOT NULL,
  content TEXT NOT NULL,
  item_id TEXT REFERENCES item ON DELETE SET NULL,
  -- Since when it said so.
  version_date REAL NOT NULL,
  PRIMARY KEY (message_id, version)
);
CREATE INDEX IF NOT EXISTS message_version_item ON message_version (item_id) WHERE item_id IS NOT NULL;

CREATE TABLE IF NOT EXISTS scheduled_message (
  scheduled_message_id TEXT PRIMARY KEY,
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  author_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  content TEXT NOT NULL,
  item_id TEXT REFERENCES item ON DELETE SET NULL,
  scheduled_time REAL NOT NULL,
  -- Why it is not sent: "ARCHIVED", "NOT_ALLOWED" or "DELETED". It stays for its author until they have read that.
  refusal TEXT
);
CREATE INDEX IF NOT EXISTS scheduled_message_author ON scheduled_message (author_id);
CREATE INDEX IF NOT EXISTS scheduled_message_time ON scheduled_message (scheduled_time);
CREATE INDEX IF NOT EXISTS scheduled_message_conversation ON scheduled_message (conversation_id, scheduled_time);
CREATE INDEX IF NOT EXISTS scheduled_message_item ON scheduled_message (item_id) WHERE item_id IS NOT NULL;

CREATE TABLE IF NOT EXISTS conversation_read (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  last_seen_number INTEGER NOT NULL,
  seen_date REAL NOT NULL,
  PRIMARY KEY (conversation_id, person_id)
);
CREATE INDEX IF NOT EXISTS conversation_read_person ON conversation_read (person_id);

-- Out of the person's own list until the next message comes.
CREATE TABLE IF NOT EXISTS conversation_hidden (
  conversation_id TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (conversation_id, person_id)
);
CREATE INDEX IF NOT EXISTS conversation_hidden_person ON conversation_hidden (person_id);

CREATE TABLE IF NOT EXISTS blocked_person (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  blocked_person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  block_date REAL NOT NULL,
  PRIMARY KEY (person_id, blocked_person_id)
);
CREATE INDEX IF NOT EXISTS blocked_person_blocked ON blocked_person (blocked_person_id);

-- When somebody first opened their messages.
CREATE TABLE IF NOT EXISTS messaging_access (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  first_date REAL NOT NULL
);

-- Those of databases from before these columns.
UPDATE conversation SET
  last_number = (SELECT coalesce(max(number), 0) FROM message WHERE message.conversation_id = conversation.conversation_id),
  message_count = (SELECT count(*) FROM message WHERE message.conversation_id = conversation.conversation_id),
  last_updated = coalesce(
    (SELECT max(create_date) FROM message WHERE message.conversation_id = conversation.conversation_id), create_date)
  WHERE last_updated = 0;

-- Who has come to a class, school or district or left it since the conversations were last put right, see membership.ts.
CREATE TABLE IF NOT EXISTS place_change (
  person_id TEXT NOT NULL,
  place_id TEXT NOT NULL,
  PRIMARY KEY (person_id, place_id)
);
-- Older databases called it so, and may hold some that are still to be followed.
CREATE TABLE IF NOT EXISTS membership_change (person_id TEXT, class_id TEXT);
INSERT INTO place_change SELECT person_id, class_id FROM membership_change WHERE true ON CONFLICT DO NOTHING;
DROP TABLE membership_change;
-- In older databases those who had left a class or school read on in it.
INSERT INTO place_change (person_id, place_id)
  SELECT person_id, class_id FROM class_member
  WHERE (SELECT user_version FROM pragma_user_version) < 2 AND role = 'teacher' AND leave_date IS NOT NULL
  ON CONFLICT DO NOTHING;
CREATE TRIGGER IF NOT EXISTS class_member_came AFTER INSERT ON class_member BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT new.person_id, new.class_id
    UNION SELECT parent_id, new.class_id FROM family WHERE child_id = new.person_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS class_member_moved AFTER UPDATE OF leave_date, role ON class_member BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT new.person_id, new.class_id
    UNION SELECT parent_id, new.class_id FROM family WHERE child_id = new.person_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS class_member_gone AFTER DELETE ON class_member BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT old.person_id, old.class_id
    UNION SELECT parent_id, old.class_id FROM family WHERE child_id = old.person_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS person_role_came AFTER INSERT ON person_role WHEN new.scope_id != '' BEGIN
  INSERT INTO place_change (person_id, place_id) VALUES (new.person_id, new.scope_id) ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS person_role_gone AFTER DELETE ON person_role WHEN old.scope_id != '' BEGIN
  INSERT INTO place_change (person_id, place_id) VALUES (old.person_id, old.scope_id) ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS family_came AFTER INSERT ON family BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT new.parent_id, class_id FROM class_member WHERE person_id = new.child_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS family_moved AFTER UPDATE OF approved ON family BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT new.parent_id, class_id FROM class_member WHERE person_id = new.child_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS family_gone AFTER DELETE ON family BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT old.parent_id, class_id FROM class_member WHERE person_id = old.child_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS class_archived AFTER UPDATE OF archive_date ON class BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT person_id, new.class_id FROM class_member WHERE class_id = new.class_id
    UNION SELECT parent_id, new.class_id FROM class_member JOIN family ON child_id = person_id
      WHERE class_id = new.class_id
    ON CONFLICT DO NOTHING;
END;
-- They belong to a school by its classes, too, and by its district.
CREATE TRIGGER IF NOT EXISTS class_moved AFTER UPDATE OF org_id ON class WHEN new.org_id IS NOT old.org_id BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT person_id, coalesce(old.org_id, new.org_id) FROM class_member WHERE class_id = new.class_id
    UNION SELECT parent_id, coalesce(old.org_id, new.org_id) FROM class_member JOIN family ON child_id = person_id
      WHERE class_id = new.class_id
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS class_deleted BEFORE DELETE ON class WHEN old.org_id IS NOT NULL BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT person_id, old.org_id FROM class_member WHERE class_id = old.class_id AND role = 'teacher'
    ON CONFLICT DO NOTHING;
END;
CREATE TRIGGER IF NOT EXISTS school_moved AFTER UPDATE OF district_id ON org
WHEN new.district_id IS NOT old.district_id BEGIN
  INSERT INTO place_change (person_id, place_id)
    SELECT person_id, new.org_id FROM person_role WHERE scope_id IN (old.district_id, new.district_id)
    ON CONFLICT DO NOTHING;
END;
