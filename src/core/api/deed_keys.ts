import { clearWithUser } from "../store/user_data";

/** Milliseconds. Whoever presses the same button later than that means it anew. */
const LOST_FOR = 10 * 60_000;
const MOST_LOST = 200;
/** Such as "person.felix". */
const ID = /\b[a-z_]+\.[\w-]+/g;

/** Of what may have been done although no reply said so. */
const ofForms = new WeakMap<object, string>();
const ofDeeds = new Map<string, { key: string; date: number }>();
clearWithUser({ clearUserData: () => ofDeeds.clear() });

/**
 * Sends something under a key, by which the service makes one thing of it. Until that has answered, whatever is sent for the
 * same thing carries the same key, also when people have changed their mind. The thing is a form, or whatever else on the page
 * stands for it as long as it is wanted; without one, it is what the deed says, for some minutes. Two of the same at the same
 * time are two things.
 */
export async function sendOnce<Reply>(
  deed: string,
  send: (key: string) => Promise<Reply>,
  thing: object | string = deed,
): Promise<Reply> {
  const key = takeKey(thing) ?? crypto.randomUUID();
  try {
    const reply = await send(key);
    endOthers(deed);
    return reply;
  } catch (error) {
    // Also after a refusal: it may be a correction that was refused, and an earlier try has made something.
    keepKey(thing, key);
    throw error;
  }
}

/** A try was left without an answer, and something may have come of it. */
export function isUnanswered(thing: object): boolean {
  return ofForms.has(thing);
}

/** Who has changed the same records since has seen how they are, and means it anew: a child removed, added and removed. */
function endOthers(deed: string): void {
  if (!ofDeeds.size) return;
  const ids = new Set(idsIn(deed));
  for (const lost of ofDeeds.keys()) if (idsIn(lost).some((id) => ids.has(id))) ofDeeds.delete(lost);
}

/** One that names no record is about the account of whoever sends it, such as a new address. */
const idsIn = (deed: string): string[] => deed.match(ID) ?? ["own"];

function takeKey(thing: object | string): string | undefined {
  if (typeof thing === "object") {
    const key = ofForms.get(thing);
    ofForms.delete(thing);
    return key;
  }
  const lost = ofDeeds.get(thing);
  ofDeeds.delete(thing);
  return lost && Date.now() - lost.date < LOST_FOR ? lost.key : undefined;
}

function keepKey(thing: object | string, key: string): void {
  if (typeof thing === "object") {
    ofForms.set(thing, key);
    return;
  }
  const [oldest] = ofDeeds.keys();
  if (ofDeeds.size === MOST_LOST) ofDeeds.delete(oldest!);
  ofDeeds.set(thing, { key, date: Date.now() });
}
