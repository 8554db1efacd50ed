-- Whom a push is for, by the task that has written them down. It may be sent more than once.
CREATE TABLE IF NOT EXISTS push_recipient (
  task_info_id TEXT NOT NULL REFERENCES task ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- "parent" for those who only have the families' app.
  app TEXT NOT NULL,
  -- The newest task that has dealt with them: after a restart nobody gets the same push twice.
  sending_id TEXT,
  is_sent INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (task_info_id, person_id)
);
CREATE INDEX IF NOT EXISTS push_recipient_person ON push_recipient (person_id);
