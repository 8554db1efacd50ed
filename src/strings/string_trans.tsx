import { observe } from "mobx";
import { cloneElement, createElement, Fragment, Suspense, use, useSyncExternalStore } from "react";
import type { ReactNode } from "react";
import { isLocalizationKey, type LocalizationKey, showTyped, withTags } from "./localization_key";
import { firstTables, type I18nNamespace } from "./tables";
import { tableArrives, t, textRevision } from "./texts";

const subscribe = (changed: () => void) => observe(textRevision, changed);
const revision = () => textRevision.get();

/**
 * `t` for a component that is no observer; it is drawn again when texts change. A component that names a table waits
 * for it, and the nearest `I18NProvider` shows its fallback meanwhile.
 */
export function useText(table?: I18nNamespace) {
  useSyncExternalStore(subscribe, revision, revision);
  // React counts the calls when it goes on after a wait: they must not depend on what has arrived meanwhile.
  if (table && !(table in firstTables)) use(tableArrives(table));
  return t;
}

/** Shows `fallback` while a component below waits for its texts. One around the whole page is enough. */
export function I18NProvider({ fallback, children }: { fallback?: ReactNode; children: ReactNode }) {
  return <Suspense fallback={fallback}>{children}</Suspense>;
}

/** Draws a text of the tables; anything else is drawn as it is. */
export function StringTrans({ localizationKey }: { localizationKey: LocalizationKey | ReactNode }) {
  return isLocalizationKey(localizationKey) ? <Trans {...localizationKey} /> : localizationKey;
}

/** A text whose numbered tags become the given elements. */
export function Trans(text: LocalizationKey) {
  useText();
  return withElements(withTags(text), text.components ?? {});
}

function withElements(text: string, elements: NonNullable<LocalizationKey["components"]>): ReactNode {
  const parts: ReactNode[] = [];
  let end = 0;
  for (const tag of text.matchAll(/<(\d+)(?:\/>|>(.*?)<\/\1>)/gs)) {
    const [all, number, words] = tag;
    const element = elements[Number(number)];
    const content = words && withElements(words, elements);
    parts.push(showTyped(text.slice(end, tag.index)));
    parts.push(element && content ? cloneElement(element, undefined, content) : (element ?? content));
    end = tag.index + all.length;
  }
  parts.push(showTyped(text.slice(end)));
  return createElement(Fragment, undefined, ...parts);
}
