-- Invitations of family members, each for one student. The id is the secret part of the mailed link.
CREATE TABLE IF NOT EXISTS family_invite (
  family_invite_id TEXT PRIMARY KEY,
  student_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- Where its teacher invited: the invitation ends when the student leaves that class.
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  -- The e-mail address or mobile number as the teacher typed it, and as it is compared.
  contact TEXT NOT NULL,
  contact_key TEXT NOT NULL,
  status TEXT NOT NULL,
  -- Who accepted it.
  family_member_id TEXT REFERENCES person ON DELETE SET NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS family_invite_family_member ON family_invite (family_member_id) WHERE family_member_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS family_invite_class ON family_invite (class_id);
CREATE INDEX IF NOT EXISTS family_invite_student ON family_invite (student_id);
CREATE INDEX IF NOT EXISTS family_invite_contact ON family_invite (contact_key);
