-- Who has looked at their child's journal on which day.
CREATE TABLE IF NOT EXISTS family_visit (
  child_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  day INTEGER NOT NULL,
  parent_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (child_id, day, parent_id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS family_visit_parent ON family_visit (parent_id);
