/** What applicants choose from, in the order in which it is shown. */
export const ROLES = [
  ...["Teacher", "Instructional Technology", "School Administrator", "District Administrator", "Librarian"],
  ...["Technology Consultant", "IT", "Other"],
];

export const GRADE_LEVELS = [
  ...["Preschool / Reception", "Kindergarten / Year 1", "First Grade / Year 2", "Second Grade / Year 3"],
  ...["Third Grade / Year 4", "Fourth Grade / Year 5", "Fifth Grade / Year 6", "Sixth Grade / Year 7"],
  ...["Seventh Grade / Year 8", "Eighth Grade / Year 9", "Ninth Grade / Year 10", "Tenth Grade / Year 11"],
  ...["Eleventh Grade / Year 12", "Twelfth Grade / Year 13", "College", "District Level"],
  ...["Elementary School", "Middle School", "High School", "K-12"],
];

export const SUBJECT_AREAS = [
  ...["Administrator", "Art", "Elementary", "English Language Learners (ELL)", "English Language Arts"],
  ...["French", "Gifted", "Health", "History", "Language Immersion", "Language Learning", "Library", "Math"],
  ...["Media", "Music", "Physical Education (PE)", "Science", "Social Studies", "Spanish"],
  ...["Special Education", "Speech and Language", "STEM", "Technology"],
];

export const DEVICE_TYPES = [
  ...["Android Devices", "Chromebooks", "iOS Devices (iPad, iPhone)", "Kindle Fire Tablets"],
  ...["Laptops/Computers", "MacBooks"],
];

export const DEVICE_SETUPS = [
  ...["1:1 Devices", "BYOD (Bring Your Own Device)", "Device Cart", "One Shared Device"],
  "Several Shared Devices",
];

export const PASSIONS = [
  ...["Coding/Computer Science", "Culturally Responsive Teaching", "Digital Citizenship", "Gamification"],
  ...["Genius Hour", "Global Collaboration", "Health/Physical Fitness", "Literacy", "Maker Space", "Math"],
  ...["Personalized Learning", "Project Based Learning", "STEM/STEAM", "The Arts"],
];

/**
 * togglePassion negates this to count from the end, so it must stay above zero: slice(-0) would
 * keep everything.
 */
const MOST_PASSIONS = 2;

/**
 * Answers a new array and leaves the given one as it was. A new answer goes to the end, so the
 * order is that of choosing, on which togglePassion relies.
 */
export function toggle(chosen: readonly string[], answer: string): string[] {
  return chosen.includes(answer) ? chosen.filter((other) => other !== answer) : [...chosen, answer];
}

/** One more than allowed takes the place of the first. */
export function togglePassion(chosen: readonly string[], answer: string): string[] {
  // With Math and Literacy chosen, The Arts makes three and the last two stay: Literacy and The
  // Arts. Taking one of two away leaves one, which the slice doesn't touch.
  return toggle(chosen, answer).slice(-MOST_PASSIONS);
}

/**
 * The controller passes this to tell() as it is.
 */
interface Complaint {
  title: string;
  message: string;
}

/** Answers the name without its "@", or what is wrong with it. */
export function readTwitterUsername(typed: string): string | Complaint {
  const name = typed.replace(/^@/, "");
  // Spaces at the ends count too, so callers trim first.
  if (/[@\s]/.test(name)) {
    return {
      title: "Invalid Twitter Username",
      message:
        "That doesn't look like a valid Twitter username. It should be in the form of @username (with no spaces). If you don't have a Twitter account, just leave this blank.",
    };
  }
  const title = "Oops! Wrong Twitter Username";
  if (name.toLowerCase() === "kivora") {
    const message =
      "You entered @Kivora as your Twitter username, but that's our name. Please enter your own Twitter username, or leave it blank.";
    return { title, message };
  }
  if (name.toLowerCase() === "mytwitter") {
    const message =
      "You entered @MyTwitter as your Twitter username, but that's our placeholder text. Please enter your own Twitter username, or leave it blank.";
    return { title, message };
  }
  // Keeps the case as typed. Callers tell a name from a complaint by its type.
  return name;
}
