import { isGuarded, isWithinReach, mayRead } from "../access/conversations";
import type { Database } from "../database/database";
import type { GraphqlContext } from "../graphql/schema";
import type { MessagingSettings } from "../people/school_settings";
import type { Service } from "../service";
import { placesOf, isStaffPlace, type Place } from "./places";
import { mayAnnounceTo, mayStartWith, messagingSettings } from "./start_rights";

export type ConversationType = "CONVERSATION" | "ANNOUNCEMENT";

/** Whoever asks, and what has been looked up for them while one request is answered. */
export class Viewer {
  readonly db: Database;
  #places = new Map<string, Place[]>();
  #settings = new Map<string | null, Partial<MessagingSettings>>();
  readonly #values = new Map<string, unknown>();

  constructor(
    readonly service: Service,
    readonly personId: string | undefined,
    /** The class whose device asks, whoever holds it. */
    readonly deviceClassId?: string,
    /** An administrator who reads other people's conversations. */
    readonly isAuditor = false,
  ) {
    this.db = service.db;
  }

  /** The same person after a change. */
  anew(): Viewer {
    return new Viewer(this.service, this.personId, this.deviceClassId, this.isAuditor);
  }

  /** Somebody else, whose rights decide what the viewer may do with them. */
  as(personId: string): Viewer {
    return this.once(`as ${personId}`, () => {
      const other = new Viewer(this.service, personId);
      // Some conversations have hundreds of people.
      other.#places = this.#places;
      other.#settings = this.#settings;
      return other;
    });
  }

  /** Looks something up once for the whole request. */
  once<Value>(key: string, find: () => Value): Value {
    if (!this.#values.has(key)) this.#values.set(key, find());
    return this.#values.get(key) as Value;
  }

  get places(): Place[] {
    return this.placesOf(this.personId);
  }

  get isStaff(): boolean {
    return this.places.some(isStaffPlace);
  }

  /** On the device of a class, though a way in of their own stands before what they write by name. */
  get isGuarded(): boolean {
    const { db, personId, deviceClassId } = this;
    return (
      deviceClassId !== undefined &&
      personId !== undefined &&
      this.once("guarded", () => isGuarded(db, personId))
    );
  }

  placesOf(personId: string | undefined): Place[] {
    if (!personId) return [];
    let places = this.#places.get(personId);
    if (!places) this.#places.set(personId, (places = placesOf(this.db, personId)));
    // The device of a class knows its student from there only.
    return this.deviceClassId !== undefined && personId === this.personId
      ? places.filter(({ class_id }) => class_id === this.deviceClassId)
      : places;
  }

  /** As part of it, on this device. */
  reads(conversationId: string): boolean {
    const { db, personId, deviceClassId } = this;
    return (
      mayRead(db, personId, conversationId) &&
      (deviceClassId === undefined || isWithinReach(db, conversationId, this))
    );
  }

  settingsOf(orgId: string | null): Partial<MessagingSettings> {
    let settings = this.#settings.get(orgId);
    if (!settings) this.#settings.set(orgId, (settings = messagingSettings(this.db, orgId)));
    return settings;
  }

  /** What the viewer may start with somebody who stands at these places. */
  typesFor(theirs: Pick<Place, "role" | "class_id" | "org_id">[]): ConversationType[] {
    if (this.isGuarded) return [];
    const some = (test: (mine: Place, place: (typeof theirs)[number]) => boolean) =>
      this.places.some((mine) => theirs.some((place) => test(mine, place)));
    return [
      ...(some((mine, place) => mayStartWith(mine, place, this.settingsOf(mine.org_id)))
        ? ["CONVERSATION" as const]
        : []),
      ...(some(mayAnnounceTo) ? ["ANNOUNCEMENT" as const] : []),
    ];
  }

  /** With somebody who is named: an announcement to one child would get round what their school says of conversations. */
  typesWith(personId: string): ConversationType[] {
    const types = personId === this.personId ? [] : this.typesFor(this.placesOf(personId));
    return types.includes("CONVERSATION") ? types : [];
  }
}

const viewers = new WeakMap<GraphqlContext, Viewer>();

export function newViewer({ service, session }: Pick<GraphqlContext, "service" | "session">): Viewer {
  return new Viewer(service, session.personId, session.kind === "class" ? session.classId : undefined);
}

export function viewerOf(context: GraphqlContext): Viewer {
  let viewer = viewers.get(context);
  if (!viewer) {
    viewer = newViewer(context);
    viewers.set(context, viewer);
  }
  return viewer;
}
