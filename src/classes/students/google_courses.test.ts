/*
 * Checks the names that courses are offered under beside the classes a teacher has already.
 */
import { expect, test } from "vitest";
import { nameCourses } from "./google_courses";

/**
 * A course's id is made of its name, so a class is linked to it by writing that id. Linked courses
 * come out in brackets.
 */
const named = (names: string[], classes: { name: string; google_course_id?: string }[]) =>
  nameCourses(
    names.map((name) => ({ id: `course-${name}`, name, courseState: "ACTIVE" })),
    classes,
  ).map(({ course, isLinked }) => (isLinked ? `(${course.normalizedName})` : course.normalizedName));

test.each([
  [["Maths"], [], ["Maths"]],
  [["Maths"], [{ name: "Maths" }], ["Maths (Google)"]],
  [["Maths"], [{ name: "Maths" }, { name: "Maths (Google)" }], ["Maths (Google 1)"]],
  // Its own class doesn't stand in the way.
  [["Science"], [{ name: "Science", google_course_id: "course-Science" }], ["(Science)"]],
  [["Maths", "Art", "Art"], [], ["Art", "Art", "Maths"]],
])("%j beside %j is offered as %j", (names, classes, offered) => {
  expect(named(names, classes)).toEqual(offered);
});
