-- How the schools of a district, and the district itself, stand with the service that shares its roster.
CREATE TABLE IF NOT EXISTS roster_sync (
  -- A school, or the district: its own run brings new schools.
  scope_id TEXT PRIMARY KEY,
  district_id TEXT NOT NULL REFERENCES district ON DELETE CASCADE,
  roster_id TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'connected' CHECK (status IN ('connected', 'in_progress', 'on_hold', 'error')),
  -- Of the run that goes on, or of the last one.
  step TEXT NOT NULL DEFAULT 'complete',
  run_start REAL NOT NULL,
  -- Seconds that each step takes: a large school needs longer.
  pace REAL NOT NULL DEFAULT 12,
  is_full INTEGER NOT NULL DEFAULT 0,
  bypasses_holds INTEGER NOT NULL DEFAULT 0,
  -- Hears by mail how it ended; nobody waits for a nightly run.
  started_by TEXT REFERENCES person ON DELETE SET NULL,
  log TEXT NOT NULL DEFAULT '',
  is_paused INTEGER NOT NULL DEFAULT 0,
  last_success REAL
);
CREATE INDEX IF NOT EXISTS roster_sync_started_by ON roster_sync (started_by) WHERE started_by IS NOT NULL;
CREATE INDEX IF NOT EXISTS roster_sync_district ON roster_sync (district_id);

-- The roster that fills a school is that of its district. One that leads elsewhere goes with the next look at the rosters
-- there: see connections.ts.
CREATE TRIGGER IF NOT EXISTS roster_sync_moved AFTER UPDATE OF district_id ON org
WHEN new.district_id IS NOT old.district_id BEGIN
  DELETE FROM roster_sync WHERE scope_id = new.org_id AND new.district_id IS NULL;
  UPDATE roster_sync SET district_id = new.district_id WHERE scope_id = new.org_id;
END;
-- Those of schools that had moved before that.
DELETE FROM roster_sync WHERE EXISTS (
  SELECT 1 FROM org WHERE org_id = scope_id AND org.district_id IS NOT roster_sync.district_id);

-- Who belongs to whom by the last runs: students and teachers to a school or class, families to a child. All are called as
-- the roster calls them.
CREATE TABLE IF NOT EXISTS roster_sync_link (
  scope_id TEXT NOT NULL REFERENCES roster_sync ON DELETE CASCADE,
  one_id TEXT NOT NULL,
  other_id TEXT NOT NULL,
  PRIMARY KEY (scope_id, one_id, other_id)
) WITHOUT ROWID;
-- Those of databases from before this table. Which families a child had is forgotten where somebody has removed one: without
-- a name stands that the roster has told of them.
INSERT INTO roster_sync_link (scope_id, one_id, other_id)
  SELECT org_id, roster_id, person.outside_id
  FROM org_student JOIN roster_sync ON scope_id = org_id JOIN outside_id AS person ON owner_id = person_id
  WHERE NOT EXISTS (SELECT 1 FROM roster_sync_link)
  UNION SELECT org_id, class.outside_id, person.outside_id
  FROM class_member JOIN class AS own USING (class_id) JOIN roster_sync ON scope_id = org_id
    JOIN outside_id AS class ON class.owner_id = class_id JOIN outside_id AS person ON person.owner_id = person_id
  WHERE NOT EXISTS (SELECT 1 FROM roster_sync_link)
  UNION SELECT org_id, child.outside_id, ''
  FROM org_student JOIN roster_sync ON scope_id = org_id JOIN outside_id AS child ON owner_id = person_id
  WHERE NOT EXISTS (SELECT 1 FROM roster_sync_link);

-- Records that could not be taken over by the last run.
CREATE TABLE IF NOT EXISTS roster_sync_error (
  scope_id TEXT NOT NULL REFERENCES roster_sync ON DELETE CASCADE,
  kind TEXT NOT NULL,
  record_id TEXT NOT NULL,
  record_name TEXT NOT NULL,
  create_date REAL NOT NULL,
  PRIMARY KEY (scope_id, kind, record_id)
);
