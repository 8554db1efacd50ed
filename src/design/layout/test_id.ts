/** End-to-end tests find elements by it. Those of the core components are plain texts. */
export type TestID = `:${string}`;

/** Words that tools for pages read as "the button" or "the first one". */
const RESERVED = new Set(
  (
    ":animated :button :checkbox :checked :disabled :empty :enabled :even :file :first-child :first-of-type " +
    ":first :focus :header :hidden :image :last-child :last-of-type :last :odd :only-child :only-of-type " +
    ":parent :password :radio :reset :root :selected :submit :target :text :visible"
  ).split(" "),
);

const ADVICE =
  'Interactive components must have a string testID prop, beginning with a ":", like ":pen-button".';

/** What is wrong with the id, if anything. The compiler finds most mistakes; this finds those of put-together ids. */
export function testIDMistake(testID: unknown, component: string, isRequired = false): string | undefined {
  if (testID === undefined || testID === null) {
    return isRequired ? `No testID (prop \`testID\`) supplied to \`${component}\`. \n${ADVICE}` : undefined;
  }
  if (typeof testID !== "string" || (testID && !/^:./s.test(testID))) {
    const value = `type ${typeof testID}: ${JSON.stringify(testID)}`;
    return `Invalid testID (prop \`testID\`) supplied to \`${component}\`: ${value}\n${ADVICE}`;
  }
  if (!RESERVED.has(testID)) return undefined;
  return (
    `Reserved testID (prop \`testID\`) supplied to \`${component}\`: The testID selector "${testID}" is reserved ` +
    "because it is a selector keyword of the page-query library used by the end-to-end tests and can cause " +
    "conflicts there. Please use a different, more descriptive testID; thanks <3!"
  );
}
