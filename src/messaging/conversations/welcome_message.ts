import type { Role } from "../../core/records/account";
import { laterBuildSettings } from "../../core/later_build_settings";
import { SYSTEM_PERSON } from "../people/system_person";
import { ClassRecipientRole } from "../graphql/enums";
import type { ConversationRecord, MessagingPerson } from "../graphql/records";

/** The first thing that people find in their messages. It is made here: the service knows nothing of it. */
export const WELCOME_CONVERSATION_ID = "conv.welcome-to-messages";
export const WELCOME_MESSAGE_ID = "msg.welcome";

const guide = (path: string) => `${laterBuildSettings.messagingGuidesUrl}/${path}`;
const FOR_TEACHERS = `• Messages Quick Start Guide for Teachers: ${guide("MessagesforTeachers")}`;
const GUIDES = [
  FOR_TEACHERS,
  `• Messages Student Poster: ${guide("MessagesStudentPoster")}`,
  `• Messages Quick Start Guide for Families: ${guide("MessagesforFamilies")}`,
];

/** In English, as its message says: readers have it translated like any other. */
const TEXTS = {
  org_admin: [
    "Welcome to Messages! The communication features on Kivora are now more flexible and powerful with amazing upgrades, such as -",
    "• Communicate with custom groups of teachers, students, and families",
    "• Send messages to multiple classes at once",
    "• Empower students to message their teachers",
    "• Maintain oversight with advanced administrator settings",
    "• And more!",
    "",
    "Explore more with these Quick Start Guides –",
    `• Messages Quick Start Guide for Administrators: ${guide("MessagesforAdministrators")}`,
    ...GUIDES,
    "",
  ],
  teacher: [
    "Welcome to Messages! Now you can enjoy all of the “inbox” features you loved with amazing upgrades, such as -",
    "• Communicate with custom groups of teachers, students, and families",
    "• Send messages to multiple classes at once",
    "• Empower students to message their teachers",
    "• Add or remove participants from group conversations",
    "• And more!",
    "",
    "Explore more with these Quick Start Guides –",
    ...GUIDES,
  ],
  teacherWithoutSchool: [
    "Welcome to Messages – an easy way to communicate with families and send whole class announcements. We hope you have a wonderful school year!",
    "",
    "Explore more with this Quick Start Guide",
    FOR_TEACHERS,
  ],
  student: [
    "Welcome to Messages!",
    "",
    "You can use this new Messages experience to:",
    "",
    "• See messages from your teachers and principal",
    "• Ask your teacher a question",
    "• Work in small groups set up by your teacher",
    "• And more!",
    "",
  ],
  parent: [
    "Welcome to Messages!",
    "",
    "The communication features on Kivora are now more flexible and powerful with amazing upgrades, such as:",
    "",
    "• Receive class and school announcements",
    "• Communicate in small groups with teachers and family members about your student’s learning",
    "• Easily translate messages into over 100 languages",
    "• And more!",
    "",
  ],
};

function textFor(
  role: Role | undefined,
  { orgTeachesOrgIds }: Pick<MessagingPerson, "orgTeachesOrgIds">,
): string {
  const hasSchool = Boolean(orgTeachesOrgIds?.length);
  const kind = role === "teacher" && !hasSchool ? "teacherWithoutSchool" : role;
  return (TEXTS[kind as keyof typeof TEXTS] ?? []).join("\n");
}

/** Messages began then; earlier ones would stand below all others. */
const FIRST_DATE = new Date(2022, 6, 9, 15);

/** `accountSeconds`: when the account was made. */
export function buildWelcomeConversation(
  role: Role | undefined,
  person: Pick<MessagingPerson, "orgTeachesOrgIds" | "firstAccessToMessaging">,
  isRead: boolean,
  accountSeconds = 0,
): ConversationRecord {
  const firstAccess = person.firstAccessToMessaging ? Date.parse(`${person.firstAccessToMessaging}Z`) : 0;
  const date = new Date(Math.max(FIRST_DATE.getTime(), firstAccess, accountSeconds * 1000))
    .toISOString()
    .slice(0, -1);
  return {
    id: WELCOME_CONVERSATION_ID,
    author: SYSTEM_PERSON,
    authorId: SYSTEM_PERSON.id,
    label: "Welcome to Messages!",
    lastUpdated: date,
    isClosedToGroup: true,
    classesConnection: {
      edges: [
        {
          classId: "",
          class: { iconUrl: SYSTEM_PERSON.profilePhotoUrl },
          roles: [ClassRecipientRole.Teacher],
        },
      ],
    },
    messagesConnection: {
      edges: [
        {
          message: {
            id: WELCOME_MESSAGE_ID,
            authorId: SYSTEM_PERSON.id,
            createDate: date,
            content: textFor(role, person),
            detectedLang: "en",
            detectedLangConfidence: 1,
          },
        },
      ],
    },
    permissions: { canAccessInfoDrawer: true, canReply: false },
    readStatus: isRead
      ? { lastSeenMessageId: WELCOME_MESSAGE_ID, unreadCount: 0 }
      : { lastSeenMessageId: undefined, unreadCount: 1 },
  };
}
