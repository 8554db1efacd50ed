import type { Hono } from "hono";
import { html } from "hono/html";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import { BEANS } from "../journal/demo/drawings";
import { outsidePage } from "./pages";

/**
 * Both serve as route patterns below, and helpCenter also begins the links to the articles. So
 * they have to be paths on this service and end without a slash, because what follows them brings
 * its own.
 */
const { helpCenter, webSite } = LOCAL_OUTSIDE_SERVICES;
/**
 * Given to outsidePage with the pages that the local helper builds, so that readers can tell these
 * from a real help centre.
 */
const NOTE =
  "A help centre and web site belong to a real Kivora. On your own machine these pages stand for them.";

/**
 * What an article in the table consists of, and also what the routes put together on the spot for
 * pages that have no entry there.
 */
interface HelpPage {
  /**
   * For an article it is shown twice: as the title of its page and as the words of its link in the
   * list below each help page. It should therefore make sense without the text.
   */
  title: string;
  /**
   * Plain text, not markup: the html template escapes it, so a tag written in here would be shown
   * as letters. It is set in a pre element, which keeps line breaks and leading spaces. That is
   * why the further lines of the long texts begin at the left margin, and why the examples of JSON
   * and CSV keep their shape.
   */
  text: string;
}

/** By the end of their address: the page knows the articles by these names. */
const ARTICLES: Record<string, HelpPage> = {
  "115001096743": {
    title: "Add work to a journal",
    text: `Press the green + and choose what to make: a drawing, a photo, a video, a note, a link or a file.
Say whose work it is, and add folders if you like.
Work of students waits until their teacher has approved it, unless the class doesn't ask for that.`,
  },
  "205070879-How-do-I-add-a-student-to-my-class-": {
    title: "Add a student to a class",
    text: `Open the class, then its settings, and choose Students. Type a name for each student, or paste a whole list.
Students who sign in with the class code pick their name from it.`,
  },
  "206446885-How-do-students-join-an-email-or-Google-account-class-": {
    title: "Students with accounts of their own",
    text: `Show your class its join code. Students sign in with their email address or Google, press the + and enter the code.
A join code holds for seven days.`,
  },
  "115003336703-How-do-I-send-announcements-": {
    title: "Send an announcement",
    text: "An announcement reaches all families of a class, or its students, at once. It stands among their messages.",
  },
  "How-schools-set-who-may-write-messages": {
    title: "Who may write messages",
    text: `Schools choose in their settings, under Messages Settings, who may begin a conversation with whom: students, families, teachers and administrators. A district can choose for all its schools.
Everybody in a conversation can answer there, unless its replies are turned off or their class has been archived. So families who may not begin one can still answer a teacher who has written to them.
Teachers can send announcements to their classes whatever the school has chosen. Only families who may begin a conversation with the teacher can answer those, and privately.`,
  },
  "How-to-set-office-hours": {
    title: "Office hours",
    text: `Choose Office Hours in your account settings, and say on which days and from when to when you answer.
Whoever writes to you at another time reads that you may not answer until you are back. Their message reaches you all the same.`,
  },
  "207891173-How-to-give-camera-and-mic-permissions": {
    title: "Let Kivora use camera and microphone",
    text: `Press the sign at the left of the browser's address line and allow camera and microphone. Then reload the page.
If nothing changes, look into the settings of your device: there, too, the browser may be kept from using them.
On a school's devices its administrator may have to allow it.`,
  },
  "203012019-How-to-Invite-Families-to-Their-Child-s-Journal-": {
    title: "Invite families",
    text: `Print the invitations of your class and send one home with each student, or invite families by email.
They see the work of their own child, and nobody else's.`,
  },
  "Learning-at-home-with-Kivora": {
    title: "Home learning",
    text: `Give each student a home learning code, on paper or by mail. They type it where students type the class code.
At home they see their own work alone, and do the activities that wait for them.`,
  },
  "How-schools-invite-families": {
    title: "Invite the families of a whole school",
    text: `Choose first whether all classes are open to families, or whether teachers decide.
Then let teachers invite class by class, or ask for the table with a link for each student and hand the links out yourselves.`,
  },
  "360002574251": {
    title: "Parental consent",
    text: `In some countries the law asks schools for the parents' consent before children use a service like Kivora.
Ask them before their children post anything, and keep their answers.`,
  },
  "360059017052": {
    title: "The progress dashboard",
    text: "It shows which student has finished which activity, and where they stand with each skill.",
  },
  "360019784112": {
    title: "Changes of the rating scale",
    text: "Ratings that were given before keep their place on the scale. Look through them after a change.",
  },
  "How-to-use-activities": {
    title: "Activities",
    text: `An activity asks your students for something: tell them what to do, and give them a page to draw on if you like. Make one yourself, or find one in the library, and assign it to a class.
Students find it under Activities, and their answers come into the journal.
The progress dashboard shows who has answered. If it is empty, choose other dates: it shows what was assigned between them.`,
  },
  "How-to-schedule-activities": {
    title: "Start and due dates",
    text: `With a start date students get an activity on that day. Until then you find it under Scheduled, and can still change it.
A due date tells students when to be done. They can answer later, too, unless you have chosen to archive the activity after that date.`,
  },
  "How-to-share-activities-with-the-community": {
    title: "Share an activity with the community",
    text: `Open your activity in the library, then More Options, Share Activity and Share to Community Library. Say for which grades and subjects it is.
Kivora's editors look at it before other teachers can find it. If something has to change first, they write to you.
Your students' answers are never shared. Leave their names and photos out of the activity itself, too.`,
  },
  "207576603-How-to-Use-Kivora-Blogs": {
    title: "Class blogs",
    text: `A blog shows chosen posts to more people than the class. You decide who may see it, and each post that goes there.`,
  },
  "Who-can-see-a-class-blog": {
    title: "Who can see a class blog",
    text: `Everybody who knows its address, or also its password if it has one.
They see the posts that a teacher has published, with first names and pictures of the students. Last names are never shown.`,
  },
  "204087419-How-to-Setup-and-Use-Folders": {
    title: "Folders",
    text: `Folders sort the work of a class, by subject for example. Add them in the class's settings.
Choose a folder beside the journal to see only what is in it.`,
  },
  "203495019-How-do-students-sign-in-to-Kivora-": {
    title: "How students sign in",
    text: `With the class code: choose "I'm a Student" and type or scan the code that the teacher shows.
With an account: choose "I'm a Student" and sign in with an email address or Google.`,
  },
  "115001880506": {
    title: "Cookies of other sites",
    text: `Signing in with Google needs cookies. Allow them in your browser's settings for Google and Kivora, and reload the page.`,
  },
  "205651249-I-can-t-sign-in-What-can-I-do-": {
    title: "I can't sign in. What can I do?",
    text: `Check that you chose the right role, and that Caps Lock is off.
If you forgot your password, choose "Forgot Password?" and open the link in the mail. It holds for one hour.
If you signed up with Google, sign in with Google.
Students whose class code doesn't work ask their teacher for a new one.`,
  },
  "204900725-How-to-Use-Calendar-View": {
    title: "The calendar",
    text: "The calendar shows on which days something was posted. Choose a day to see its posts.",
  },
  "115004160546": {
    title: "Skills",
    text: "Teachers add skills to a post and say how well the student has mastered them. Families don't see this.",
  },
  "How-to-run-a-school-on-Kivora": {
    title: "Run a school on Kivora",
    text: `The school's dashboard lists all classes, teachers, students, families and skills.
Its overview has the tools to set up a new year: rosters, invitations of families, and the school's settings.`,
  },
  "How-schools-set-defaults-for-their-classes": {
    title: "Settings for all classes of a school",
    text: `What you choose here changes all classes of your school at once, and new ones begin with it. With "Let Teachers Decide" each class keeps what it has.
Teachers can still change their own class afterwards. Only whether families have access, and how people sign in, stays as the school has chosen.`,
  },
  "How-to-write-network-ranges": {
    title: "Network ranges",
    text: `A range is written as its first address, a slash and a number. The higher the number, the smaller the range:
203.0.113.0/24 are the 256 addresses that begin with 203.0.113, and 198.51.100.7/32 is this address alone. Write commas between several.
Enter the public addresses of your school: whoever looks after its network knows them. Anywhere else students then see only their own work.`,
  },
  "How-to-add-administrators": {
    title: "Add administrators to a school",
    text: "Open the overview of your school and invite a colleague by email. The invitation can be used once.",
  },
  "How-to-bring-teachers-to-a-school": {
    title: "Bring teachers to your school",
    text: `Teachers who have a Kivora account already keep it: choose "Add Existing Teacher Accounts" and enter their addresses.
Their classes come along.`,
  },
  "Skills-webinar": {
    title: "Skills webinar",
    text: `Here a real Kivora tells when its next webinar about skills begins, and how to join.
Until then the film and the article about the skills of a school show the way.`,
  },
  "How-schools-set-up-skills": {
    title: "Skills of a whole school",
    text: `All teachers of a school can tag posts with its skills. Add them one by one, or many at once with a CSV file.
Each has a name or a quick code.`,
  },
  "What-a-schools-analytics-show": {
    title: "A school's analytics",
    text: "They show how many posts your classes add, and how often families look at them.",
  },
  "How-to-read-the-student-activity-report": {
    title: "The student activity report",
    text: `It comes by mail, as tables for any spreadsheet. The links in the mail work for a day, and for you alone.
Each line is a student: when they last signed in, how much they have posted in the last day and the last seven days, and how many activities they have done and not done in these seven days.
Schools get a second table, which has a line for each class of a student.`,
  },
  "How-to-sync-a-roster": {
    title: "Sync your roster",
    text: `A district that keeps its roster in Clever or ClassLink can connect it to Kivora.
Names and classes then come from there every night, and are changed there, too.`,
  },
  "How-to-set-up-class-rosters": {
    title: "Set up class rosters",
    text: `Fill in the template with a line for each student, with their class and teacher, and save it as a CSV file.
Import it from the overview of your school: Kivora shows what it found before it changes anything.`,
  },
  "How-to-change-a-school-by-CSV-file": {
    title: "Change many people or classes at once",
    text: `Download the current data, change it in any spreadsheet, and save it as a CSV file. Then upload it and look at the preview.
Leave the Kivora ID of each line as it is; a line without one adds somebody new.
Lines and columns that you take out change nothing. To archive something, write TRUE into its column "Archived".
The students and teachers of a class stand in one cell each, with semicolons between them.`,
  },
  "What-to-do-when-a-CSV-file-cant-be-read": {
    title: "A CSV file can't be read",
    text: `Save the file again from your spreadsheet and choose CSV as its type: an Excel workbook (.xlsx) can't be read.
The first line must hold the names of the columns as they were in the downloaded file, each only once.
If you changed the file in a text editor, look for a quotation mark that stands alone.`,
  },
  "How-to-use-frames": {
    title: "Response frames",
    text: "A frame is a place on a page that asks for an answer: a text, a photo, a drawing or a recording.",
  },
  "How-to-add-captions-to-videos": {
    title: "Captions for videos",
    text: "Choose the video, then its captions, and write what is said. They help whoever can't hear it.",
  },
  "Kivora-in-your-learning-platform": {
    title: "Kivora in your learning platform",
    text: `Open the activity in your course, on a computer. The first time you sign in to Kivora, after that you don't have to.
If it doesn't open, go back to the course and open it again: each visit counts once, and only for a few minutes.`,
  },
  "Kivora-activities-in-your-courses": {
    title: "Kivora activities in your courses",
    text: `Add an assignment to your course and choose Kivora. The first time you connect the course to one of your classes.
Then pick an activity and say when students get it. They do it from the course, and you see their work there.`,
  },
  "Connect-your-learning-platform": {
    title: "Connect your district's learning platform",
    text: `Copy the address of Kivora's set-up, and use it to make a developer key in the platform.
Then tell Kivora the platform's address and the client ID of that key, and add Kivora in the platform's settings.`,
  },
  "How-to-add-alt-text": {
    title: "Describe a picture",
    text: "Choose the picture, then its description, and say in a sentence what it shows. Screen readers read it out.",
  },
  "Who-gets-a-push": {
    title: "Who gets a push",
    text: `For Kivora's staff. An audience is a JSON list of filters; somebody gets the push if all of them fit:

[
    { "type": "filter", "field": "domain", "value": "tset.arovik" },
    { "type": "filter", "field": "role", "value": "teacher" }
]

base__stat_filter_status: 1 for accounts that can be signed in to, 0 for the others
domain: of the address, written back to front; those below it count, too
role: teacher, student, parent, org_admin or district_admin
org_id: of a school at which they are
language: such as "en"`,
  },
  "How-staff-change-records-by-file": {
    title: "Change records by file",
    text: `For Kivora's staff. The first column of a file says what it holds: person_id, class_id, school_record_id, org_id or district_id.
Download the records, change what is wrong, and upload the file. Columns and rows that you leave out change nothing.
A mail tells what was changed, and which rows were not.`,
  },
  "Files-for-new-districts-and-schools": {
    title: "Files for new districts and schools",
    text: `For Kivora's staff. Leave the first column empty: the new ids come by mail, and so does an invitation to each administrator.

district_id,District Name,Admin Email,Admin First Name,Admin Last Name
,Fern Valley District,head@fern.example,Ada,Fern

org_id,School Name,District ID,Domains,Admin Email,Admin First Name,Admin Last Name
,Fern Hill School,,fern.example,office@fern.example,Ada,Fern`,
  },
};

/**
 * Used for the links in the list and for the route that answers them, so the two can't drift
 * apart. The names in the table are added behind it with a slash.
 */
const ARTICLES_PATH = "/hc/en-us/articles";

/** The help centre and the web site, to which many links of the page lead. */
export function addHelpPages(app: Hono): void {
  // The links come in the order of the table. This holds even for names made of digits alone,
  // because the present ones are too large to be array indexes; a small one such as "42" would
  // move to the front of Object.entries. The names of today consist of letters, digits and
  // hyphens, which encodeURIComponent leaves alone. It matters for a new name with a space or a
  // slash, which would otherwise break the link.
  const articles = () =>
    Object.entries(ARTICLES).map(
      ([name, { title }]) =>
        html`<li><a href="${helpCenter}${ARTICLES_PATH}/${encodeURIComponent(name)}">${title}</a></li>`,
    );
  // A nested html template is put in as markup, while plain strings in it are escaped, so the
  // titles are shown literally. The list is the full one: on the page of an article it also holds
  // the link to that article.
  const otherArticles = () =>
    html`<h2>Help</h2>
      <ul>
        ${articles()}
      </ul>`;
  // The text has to touch both pre tags, since spaces in between would be shown. The list comes
  // after it on every page built here, so a reader who followed a link to an unwritten article can
  // still go on from there.
  const page = ({ title, text }: HelpPage) =>
    outsidePage(
      title,
      NOTE,
      html`<pre>${text}</pre>
        ${otherArticles()}`,
    );

  // Answers the bare address of the help centre. Its text is just a question, and the list that
  // page adds below is the answer to it.
  app.get(helpCenter, (context) =>
    context.html(page({ title: "Kivora's help centre", text: "What would you like to know?" })),
  );
  // This lies beside the articles and not below them, so the route for articles doesn't take it.
  // It answers GET with a text and offers no form, as there is nobody to send one to.
  app.get(`${helpCenter}/hc/en-us/requests/new`, (context) =>
    context.html(
      page({
        title: "Write to Kivora",
        text: "Here nobody would read it: this Kivora runs on your own machine. Perhaps one of these pages helps.",
      }),
    ),
  );
  // :name stands for one segment, so an address that goes on after a further slash isn't answered
  // here. Names that aren't in the table are answered with status 200 like the others. Whoever
  // checks links has to look at the text, not at the status, to find those that still lack an
  // article.
  app.get(`${helpCenter}${ARTICLES_PATH}/:name`, (context) => {
    // Hono has already decoded the segment, which undoes the encoding of the links, so it can be
    // compared with the names in the table directly.
    const name = context.req.param("name");
    // The name comes from the address, and a plain object also answers to names it inherits.
    // Without hasOwn, "constructor" would find a function instead of an article, and the page
    // would have neither title nor text.
    const article = Object.hasOwn(ARTICLES, name) ? ARTICLES[name]! : undefined;
    // For "How-to-print-a-journal", which has no entry, the title becomes "How to print a
    // journal". An unknown name of digits alone leaves no words, and its page is called "Help".
    return context.html(page(article ?? { title: titleOf(name), text: "This page isn't written yet." }));
  });
  // Fits the address of the web site itself; whatever lies below it goes to the next route.
  app.get(webSite, (context) =>
    context.html(
      page({
        title: "About Kivora",
        text: `Kivora is a learning journal for schools. Students show what they learn in drawings, photos, films, recordings and notes.
Their teachers look at each post and answer it, and families see the work of their own child.`,
      }),
    ),
  );
  // The pattern .* lets the parameter hold slashes, so one route answers addresses of whatever
  // depth: "for-schools/prices" gets the title "For schools/prices". As Hono takes the first route
  // that fits, a page of its own below webSite has to be added above this one, or it would not be
  // reached.
  app.get(`${webSite}/:page{.*}`, (context) =>
    context.html(
      page({
        title: titleOf(context.req.param("page")),
        text: "A school that offers Kivora puts its own page here.",
      }),
    ),
  );
  // The link of a demo post leads there.
  app.get(BEANS.url, (context) =>
    context.html(
      outsidePage(
        BEANS.title,
        "This plays a page of the web, so that you can try a link in a post.",
        html`<pre>
Day 1: The bean lies in wet paper. It drinks, and grows fat.
Day 3: Its skin breaks, and a white root comes out. It always grows down, whichever way the bean lies.
Day 5: A bent stem pushes up, and pulls the bean out of its skin.
Day 8: The stem stands straight. The two halves of the bean open, and between them are the first leaves.
Day 12: The leaves are green and make the plant's food from light. Now it needs soil, water and a stick to climb.</pre>`,
      ),
    ),
  );
}

/** "/207576603-How-to-Use-Blogs" → "How to use blogs" */
function titleOf(name: string): string {
  // Digits go only where the name begins with them: "205-Add-a-class" becomes "Add a class", while
  // "Day-12-notes" keeps its 12. A name that starts with a year loses it, too. trim is there for
  // names that end in a hyphen, as several in the table do, since the hyphen has become a space by
  // then.
  const words = name
    .replace(/^\d+-?/, "")
    .replaceAll("-", " ")
    .trim();
  // Only the first letter is changed, and capitals further on stay as they were in the address.
  // The check for empty words comes first because words[0] would be undefined then, and
  // toUpperCase would throw.
  return words ? words[0]!.toUpperCase() + words.slice(1) : "Help";
}
