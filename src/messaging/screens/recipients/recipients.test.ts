/*
 * Checks the words of conversation titles, who counts as able to see a conversation, and the
 * phrase for how somebody relates to the signed-in person. The cases share one teacher, two
 * classes of one school and one conversation. Account and flags live in global stores, so they are
 * set anew before each test, and a test can turn the flags off midway without touching the next.
 */
import { beforeAll, beforeEach, expect, test } from "vitest";
import { accountStore } from "../../../core/account/account_store";
import { flagStore } from "../../../core/flags/flag_store";
import type { AuthUser } from "../../../core/records/account";
import { loadi18nNamespaces } from "../../../strings";
import { blockedPeople } from "../../conversations/blocking";
import type { ConversationRecord, PeopleEdge } from "../../graphql/records";
import type { KnownPerson } from "../../people/person";
import { conversationTitle } from "./conversation_title";
import { findRelationship } from "./plain_relationship";
import { groupRecipients, personRecipients } from "./recipients";

/**
 * Both classes are taught by ME at the same school. "Art" sorts before "Room 12", which the cases
 * about the first class rely on.
 */
const ROOM_12 = { id: "class.12", className: "Room 12", org: "org.hill" };
const ART = { id: "class.art", className: "Art", org: "org.hill" };
const ME: AuthUser = {
  person_id: "person.me",
  teaches_ids: ["class.12", "class.art"],
  org_teaches_orgs_ids: ["org.hill"],
};

/**
 * Replaces the whole set of flags, so both change together and no other flag is set.
 */
const setFlags = (isOn: boolean) =>
  (flagStore.flags = {
    "gc-indicate-users-cannot-view-conversation": isOn,
    "messaging-gc-relationship-context-refactor": isOn,
  });

beforeAll(loadi18nNamespaces);
beforeEach(() => {
  accountStore.authUser = ME;
  setFlags(true);
});

/**
 * Builds the id from the name, so edge("Rosa") is "person.Rosa"; whatever stands in "more"
 * overrides it.
 */
const edge = (name: string, more: Partial<PeopleEdge> = {}): PeopleEdge => ({
  personId: `person.${name}`,
  person: { id: `person.${name}`, displayName: name },
  ...more,
});

/**
 * Holds one example of each case: the signed-in person, another owner, somebody who can't view,
 * somebody to block, a class with roles and a class without any.
 */
const TALK: ConversationRecord = {
  id: "conv.talk",
  ownerIds: ["person.me", "person.Priya"],
  peopleConnection: { edges: [edge("me"), edge("Priya"), edge("Rosa", { canView: false }), edge("Kwame")] },
  classesConnection: {
    edges: [
      { classId: "class.12", class: { className: "Room 12" }, roles: ["STUDENT", "FAMILY"] },
      { classId: "class.art", class: { className: "Art" }, roles: [] },
    ],
  },
};

test("a conversation is called after its people, its classes and its owners", () => {
  blockedPeople.ids = new Set(["person.Kwame"]);
  // ME is left out, Art has no roles and drops out, and Priya comes last as an owner.
  expect(conversationTitle(TALK)).toBe(
    "Disconnected - Rosa, Blocked - Kwame, Students, Families in Room 12, Priya",
  );
  // With the flags off both marks vanish, while names and order stay the same.
  setFlags(false);
  expect(conversationTitle(TALK)).toBe("Rosa, Kwame, Students, Families in Room 12, Priya");
  expect(conversationTitle({ id: "conv.welcome" })).toBe("");
});

test("whoever left is marked only where the flag is on", () => {
  const whoSees = () => personRecipients(TALK).map(({ canView }) => canView);
  // In the order of the edges: me, Priya, Rosa, Kwame. ME is included because withoutSelf isn't
  // asked for, and an edge that doesn't mention canView counts as able to see.
  expect(whoSees()).toEqual([true, true, false, true]);
  setFlags(false);
  expect(whoSees()).toEqual([true, true, true, true]);
  expect(groupRecipients(TALK).map(({ id }) => id)).toEqual(["class.12"]);
});

const NOOR = { id: "person.noor", displayName: "Noor" };

// Each row holds a title, what the other person's record adds, the options and the expected
// phrase, which is left out where no relation exists. The two Choir rows differ in the school: ME
// doesn't teach that class, so only the shared "org.hill" yields a phrase, and "org.lake" yields
// none.
test.each<[string, Partial<KnownPerson>, { selectedStudent?: typeof NOOR; simplified?: boolean }, string?]>([
  [
    "an administrator before anything else",
    { orgAdminOrgIds: ["org.hill"], orgAdminOrgs: [{ id: "org.hill", name: "Hill" }], teaches: [ROOM_12] },
    {},
    "Admin in Hill",
  ],
  ["a teacher by the first class", { teaches: [ROOM_12, ART] }, {}, "Teacher in Art"],
  [
    "a teacher by the class of the student above",
    { teaches: [{ ...ROOM_12, studentIds: [NOOR.id] }, ART] },
    { selectedStudent: NOOR, simplified: true },
    "Teacher - Room 12 | Noor",
  ],
  [
    "a parent by the child whose name comes first",
    {
      children: [
        { ...NOOR, attends: [ART] },
        { id: "person.adam", displayName: "Adam", attends: [ROOM_12] },
      ],
    },
    {},
    "Family of Adam in Room 12",
  ],
  ["a student", { attends: [ROOM_12] }, { simplified: true }, "Student - Room 12"],
  [
    "a teacher of the school",
    { orgTeachesOrgIds: ["org.hill"], teaches: [{ id: "class.choir", className: "Choir", org: "org.hill" }] },
    {},
    "Teacher in Choir",
  ],
  ["nobody", { teaches: [{ id: "class.choir", className: "Choir", org: "org.lake" }] }, {}, undefined],
])("one phrase says how somebody relates: %s", (_, person, options, words) => {
  // No relation gives no object, so the optional access turns it into the undefined that the last
  // row expects.
  const found = findRelationship(ME, { id: "person.other", displayName: "Other", ...person }, options);
  expect(found?.relationshipString).toBe(words);
});
