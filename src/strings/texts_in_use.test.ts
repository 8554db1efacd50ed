/*
 * Compares the text keys in the source's syntax trees with the string tables. When the module
 * loads, `addTexts` flattens the tables into `texts`, before either test runs. `findFaults` then
 * parses a file, pairs keys with values from calls, object literals and JSX, and passes them
 * through `keysIn` to `faultsOf`, which words the faults. One test expects none in the source, the
 * other feeds in faulty code to show that they are noticed.
 */
import { readdirSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { parseSync, Visitor, type ESTree } from "vite";
import { expect, test } from "vitest";
import * as otherTables from "./en";
import * as schoolTables from "./en/schools";
import { firstTables } from "./tables";

/** Stands for the part of a key that is known only when the page runs. */
const HOLE = "…";

/** What look-ups and formatters read beside the placeholders. */
const OPTIONS = ["count", "max"];

/** The type check knows plain keys. This finds those put together from codes, and values under a wrong name. */
test("every text that the source asks for exists, and takes the values that it gets", () => {
  // The URL ends in a slash, so relative paths can be appended to it as they are.
  const source = fileURLToPath(new URL("..", import.meta.url));
  const files = readdirSync(source, { recursive: true, encoding: "utf8" });
  const faults = files
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|d)\.tsx?$/.test(file))
    .flatMap((file) => findFaults(readFileSync(source + file, "utf8"), file));
  expect(faults).toEqual([]);
});

test("notices a missing text and a wrong value", () => {
  const code = `
    t("common:itemWithCount", { count });
    findText(\`common:errors.\${code}.titel\`);
    const title = { i18nKey: "common:adminTitle", values: { school } };
    const element = <Trans i18nKey="common:signedInAsUser" />;
  `;
  // The call with `count` leaves no line. `adminTitle` leaves two, the unknown name before the
  // missing one.
  expect(findFaults(code, "x.tsx")).toEqual([
    "x.tsx: there is no common:errors.….titel",
    "x.tsx: common:adminTitle doesn't take school",
    "x.tsx: common:adminTitle needs orgName",
    "x.tsx: common:signedInAsUser needs userName",
  ]);
});

const texts = new Map<string, string>();
addTexts("", { ...firstTables, ...otherTables, ...schoolTables });

/**
 * Joins names to keys as `split` and `#find` read them: "common", then "common:errors", then
 * "common:errors.x". Plural forms meet under one key, so a placeholder of any form counts for all.
 */
function addTexts(path: string, value: unknown) {
  if (typeof value === "object" && value !== null && !Array.isArray(value)) {
    const separator = path.includes(":") ? "." : path && ":";
    for (const [name, below] of Object.entries(value)) addTexts(path + separator + name, below);
  } else {
    const key = path.replace(/_(zero|one|other)$/, "");
    texts.set(key, `${texts.get(key) ?? ""} ${String(value)}`);
  }
}

function findFaults(code: string, file: string): string[] {
  const faults: string[] = [];
  // Spares parsing files that can't hold a key.
  if (!/\b(t|findText)\(|i18nKey/.test(code)) return faults;
  const check = (key?: ESTree.Node | null, values?: ESTree.Node | null) => {
    for (const name of keysIn(key))
      faults.push(...faultsOf(name, values).map((fault) => `${file}: ${fault}`));
  };
  new Visitor({
    CallExpression({ callee, arguments: [key, values] }) {
      if (callee.type === "Identifier" && ["t", "findText"].includes(callee.name)) check(key, values);
    },
    // Visits every object literal; without an `i18nKey`, `keysIn` gets undefined and nothing is
    // checked.
    ObjectExpression(node) {
      const properties = propertiesOf(node);
      check(properties.get("i18nKey"), properties.get("values"));
    },
    JSXOpeningElement({ attributes }) {
      const valueOf = (name: string) => {
        const attribute = attributes.find((one) => one.type === "JSXAttribute" && one.name.name === name);
        const value = attribute?.type === "JSXAttribute" ? attribute.value : undefined;
        return value?.type === "JSXExpressionContainer" ? value.expression : value;
      };
      check(valueOf("i18nKey"), valueOf("values"));
    },
  }).visit(parseSync(file, code).program);
  return faults;
}

function propertiesOf({ properties }: ESTree.ObjectExpression) {
  const named = new Map<string, ESTree.Node>();
  // Spreads and quoted names are left out, which `faultsOf` notices by the count.
  for (const one of properties) {
    if (one.type === "Property" && one.key.type === "Identifier") named.set(one.key.name, one.value);
  }
  return named;
}

/**
 * A key held in a variable yields nothing and goes unchecked; a conditional yields the keys of
 * both branches.
 */
function keysIn(expression?: ESTree.Node | null): string[] {
  switch (expression?.type) {
    case "Literal":
      return [String(expression.value)];
    case "TemplateLiteral":
      return [expression.quasis.map((text) => text.value.cooked).join(HOLE)];
    case "ConditionalExpression":
      return [...keysIn(expression.consequent), ...keysIn(expression.alternate)];
    case "TSAsExpression":
      return keysIn(expression.expression);
    default:
      return [];
  }
}

function faultsOf(key: string, values?: ESTree.Node | null): string[] {
  // "common:errors.….titel" becomes `^common:errors\..+\.titel$`. One match is enough, and a hole
  // may span several levels.
  const pattern = new RegExp(`^${key.replaceAll(".", "\\.").replaceAll(HOLE, ".+")}$`);
  const keys = key.includes(HOLE) ? [...texts.keys()].filter((one) => pattern.test(one)) : [key];
  const text = keys.map((one) => texts.get(one) ?? "").join("");
  // An empty text still counts as existing, because `addTexts` puts a space before each form.
  if (!text) return [`there is no ${key}`];

  const placeholders = new Set(Array.from(text.matchAll(/\{\{\s*(\w+)/g), ([, name]) => name!));
  // `{ ...rest, school }` has two properties but one name, so `school` is checked and nothing is
  // reported missing.
  const given = values?.type === "ObjectExpression" ? [...propertiesOf(values).keys()] : [];
  const unknown = given.filter((name) => !placeholders.has(name) && !OPTIONS.includes(name));
  // Values that come from elsewhere, and those of composed keys, may hold whatever is needed.
  const isWhole =
    !values || (values.type === "ObjectExpression" && values.properties.length === given.length);
  const missing =
    isWhole && !key.includes(HOLE) ? [...placeholders].filter((name) => !given.includes(name)) : [];
  return [
    ...unknown.map((name) => `${key} doesn't take ${name}`),
    ...missing.map((name) => `${key} needs ${name}`),
  ];
}
