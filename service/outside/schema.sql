-- What teachers have added to the courses of the played learning platform.
CREATE TABLE IF NOT EXISTS outside_lms_assignment (
  assignment_id INTEGER PRIMARY KEY,
  course_id TEXT NOT NULL,
  title TEXT NOT NULL,
  prompt_id TEXT NOT NULL
);
