-- What pages have sent in the last months, and the latest answers: some get lost on their way. See kept_answers.ts.
CREATE TABLE IF NOT EXISTS kept_answer (
  deed TEXT PRIMARY KEY,
  -- A person, a class or, of visitors, an address.
  asker TEXT NOT NULL DEFAULT '',
  -- Nothing for what never arrived and may no more; "" once it is forgotten.
  answer TEXT,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS kept_answer_date ON kept_answer (create_date);
CREATE INDEX IF NOT EXISTS kept_answer_fresh ON kept_answer (create_date) WHERE answer <> '';
CREATE INDEX IF NOT EXISTS kept_answer_full ON kept_answer (asker, create_date) WHERE answer <> '';
