-- Links with which a teacher invites another one to the class. Each lets one in, see people/colleague_invites.ts.
CREATE TABLE IF NOT EXISTS coteacher_invite (
  token_hash TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  inviter_id TEXT REFERENCES person ON DELETE SET NULL,
  -- Where it was mailed. Links to copy are for anybody.
  email TEXT COLLATE NOCASE,
  is_mailed INTEGER NOT NULL DEFAULT 0,
  create_date REAL NOT NULL DEFAULT 0,
  expire_date REAL NOT NULL,
  is_used INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS coteacher_invite_inviter ON coteacher_invite (inviter_id);
CREATE INDEX IF NOT EXISTS coteacher_invite_class ON coteacher_invite (class_id);

-- Whoever restores last year's class only to look into it leaves its students in the school's archive: see bringClassBack. They
-- stay out of it if they are in another class by then, or if somebody has posted in theirs again.
CREATE TRIGGER IF NOT EXISTS class_ended AFTER UPDATE OF archive_date ON class
WHEN old.archive_date IS NULL AND new.archive_date IS NOT NULL BEGIN
  UPDATE org_student SET archive_date = new.archive_date
  WHERE org_id = new.org_id AND former_archive_date IS NOT NULL
    AND person_id IN (SELECT person_id FROM class_student WHERE class_id = new.class_id)
    AND NOT EXISTS (
      SELECT 1 FROM class_student JOIN class USING (class_id)
      WHERE class_student.person_id = org_student.person_id AND class.org_id = new.org_id
        AND (class.archive_date IS NULL OR EXISTS (
          SELECT 1 FROM item WHERE item.class_id = class.class_id AND item.create_date > former_archive_date)));
END;
