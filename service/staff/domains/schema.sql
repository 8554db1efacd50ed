-- Pictures of what a school or district does with Kivora, for everybody who has their address.
CREATE TABLE IF NOT EXISTS infographic (
  -- Of the stored picture.
  name TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  create_date REAL NOT NULL
);
