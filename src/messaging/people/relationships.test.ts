/*
 * Checks which title and which note about students somebody gets, seen from the signed-in person.
 * The helper relate writes the account and the flag into the shared stores, asks for the context,
 * and returns both texts as a pair. It sets both stores on every call, so no case depends on the
 * one before.
 */
import { runInAction } from "mobx";
import { expect, test } from "vitest";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { AuthUser } from "../../core/records/account";
import {
  getPersonRelationshipContext,
  relatedStudentsText,
  relationshipTitleText,
  type RelatedPerson,
  type RelatingConversation,
} from "./relationships";

/**
 * All three belong to one school. Both users below have Room 12 and Art, but not Choir, so whoever
 * has only Choir can be related through the school alone.
 */
const ROOM_12 = { id: "class.12", className: "Room 12", org: "org.hill" };
const ART = { id: "class.art", className: "Art", org: "org.hill" };
const CHOIR = { id: "class.choir", className: "Choir", org: "org.hill" };

const TEACHER: Partial<AuthUser> = {
  teaches_ids: ["class.12", "class.art"],
  org_teaches_orgs_ids: ["org.hill"],
};
/**
 * Noor comes before Adam here, while the expected text names Adam first: the order is by name, not
 * as listed.
 */
const PARENT: Partial<AuthUser> = {
  access_to_classes_ids: ["class.12", "class.art"],
  access_to_classes: {
    objects: [
      { class_id: "class.12", name: "Room 12" },
      { class_id: "class.art", name: "Art" },
    ],
  },
  children: {
    objects: [
      { person_id: "person.noor", display_name: "Noor", attends_ids: ["class.12"] },
      { person_id: "person.adam", display_name: "Adam", attends_ids: ["class.12", "class.art"] },
    ],
  },
};

/**
 * Every child attends Room 12, so the names and their number are all that differs between
 * families.
 */
const family = (...names: string[]): Partial<RelatedPerson> => ({
  childrenAttendsIds: ["class.12"],
  children: names.map((displayName) => ({ id: `person.${displayName}`, displayName, attends: [ROOM_12] })),
});

function relate(
  user: Partial<AuthUser>,
  person: Partial<RelatedPerson>,
  options?: { conversation?: RelatingConversation; primaryPerson?: { id: string } },
  showsMultipleChildren = true,
) {
  runInAction(() => {
    accountStore.authUser = { person_id: "person.me", ...user };
    flagStore.flags = { "gc-relationship-context-show-multiple-children": showsMultipleChildren };
  });
  // This id differs from the signed-in person's, and is the one that ownerIds names in the last
  // test.
  const context = getPersonRelationshipContext({ id: "person.other", ...person }, options);
  // Without a relationship there is no pair at all, only undefined.
  return context && [relationshipTitleText(context), relatedStudentsText(context)];
}

// Each case has its name, the signed-in user, the other person, and the expected title and note.
// The note is undefined where no student links the two. Two children are named, but three become
// "3 Students". Of several classes the title takes the first by name, so Art comes before Room 12.
test.each<[string, Partial<AuthUser>, Partial<RelatedPerson>, (string | undefined)[] | undefined]>([
  [
    "a teacher of two of one's classes by the first class name",
    TEACHER,
    { teachesIds: ["class.12", "class.art"], teaches: [ROOM_12, ART] },
    ["Teacher - Art", undefined],
  ],
  ["the parent of two students", TEACHER, family("Noor", "Adam"), ["Room 12", "(Family of Adam, Noor)"]],
  [
    "the parent of three students by their number",
    TEACHER,
    family("Noor", "Adam", "Bea"),
    ["Room 12", "(Family of 3 Students)"],
  ],
  [
    "the teacher of one's children by the first child",
    PARENT,
    { teachesIds: ["class.12"], teaches: [ROOM_12] },
    ["Room 12", "(Teacher of Adam, Noor)"],
  ],
  [
    "a teacher of the same school, where there is no class in common",
    TEACHER,
    { teachesIds: ["class.choir"], teaches: [CHOIR], orgTeachesOrgIds: ["org.hill"] },
    ["Teacher - Choir", undefined],
  ],
  [
    "a teacher by the classes in common, not by others of the school",
    TEACHER,
    { teachesIds: ["class.choir", "class.12"], teaches: [CHOIR, ROOM_12], orgTeachesOrgIds: ["org.hill"] },
    ["Teacher - Room 12", undefined],
  ],
  [
    "an administrator of the school first of all",
    TEACHER,
    {
      orgAdminOrgIds: ["org.hill"],
      orgAdminOrgs: [{ id: "org.hill", name: "Hill School" }],
      teachesIds: ["class.12"],
      teaches: [ROOM_12],
    },
    ["Administrator - Hill School", undefined],
  ],
  [
    "the administrator of a school without a name by what they are besides",
    TEACHER,
    {
      orgAdminOrgIds: ["org.hill"],
      orgAdminOrgs: [{ id: "org.hill" }],
      attendsIds: ["class.12"],
      attends: [ROOM_12],
    },
    ["Student - Room 12", undefined],
  ],
  ["nobody by nothing", TEACHER, { attendsIds: ["class.choir"], attends: [CHOIR] }, undefined],
])("knows %s", (_, user, person, texts) => {
  expect(relate(user, person)).toEqual(texts);
});

test("names only the first child where the flag is off", () => {
  // Adam is first by name, though Noor is passed first.
  expect(relate(TEACHER, family("Noor", "Adam"), {}, false)).toEqual(["Room 12", "(Family of Adam)"]);
});

test("names the child first below whom somebody stands in a list", () => {
  // Puts Noor before Adam, against the order by name that holds otherwise.
  const primaryPerson = { id: "person.Noor" };
  expect(relate(TEACHER, family("Noor", "Adam"), { primaryPerson })?.[1]).toBe("(Family of Noor, Adam)");
});

test("within a conversation people are what they are in its classes", () => {
  // Somebody who is a parent and a teacher at once, so that the conversation has to decide between
  // the two.
  const person = { ...family("Noor"), teachesIds: ["class.art", "class.12"], teaches: [ART, ROOM_12] };
  const to = (roles: string[], more?: RelatingConversation) => ({
    conversation: { classesConnection: { edges: [{ classId: "class.12", roles }] }, ...more },
  });
  // Outside a conversation teaching comes before being a parent, and Art is the first class by
  // name.
  expect(relate(TEACHER, person)).toEqual(["Teacher - Art", undefined]);
  // The role in the conversation's class turns the same person into a parent.
  expect(relate(TEACHER, person, to(["FAMILY"]))).toEqual(["Room 12", "(Family of Noor)"]);
  // With Room 12 among the common classes they are a teacher again, now by that class and not by
  // Art.
  expect(relate(TEACHER, person, to(["FAMILY"], { commonClassIds: ["class.12"] }))).toEqual([
    "Teacher - Room 12",
    undefined,
  ]);
  // An owner of the conversation counts as a teacher of its class, whatever role the edge gives.
  expect(relate(TEACHER, person, to(["STUDENT"], { ownerIds: ["person.other"] }))).toEqual([
    "Teacher - Room 12",
    undefined,
  ]);
});
