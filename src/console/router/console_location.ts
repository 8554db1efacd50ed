import { computed, observable, reaction, runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId, setLtiLaunchId } from "../../core/account/lti_launch";
import { browserHistory } from "../../core/routing/history";
import { isFileComing } from "../../core/utils/save_file";
import { isSignInPath } from "../constants/routes";
import { isCreativeToolsURL } from "../navigation/creative_tools_url";
import { readSearch, writeSearch, type SearchParams } from "./search";

type SearchInput = Record<string, string | number | boolean | null | undefined>;

export interface Move {
  path: string;
  search: SearchParams;
  /** The address changes and the screen stays, whatever the route table says. */
  keepScreen: boolean;
  /** The screen is made anew, also where it would follow the new search part itself. */
  isReload: boolean;
  /** By a link, an address or the browser's buttons, not by the screen itself. */
  isByBrowser?: boolean;
  /** The way back doesn't lead to the screen before. */
  isReplace?: boolean;
}

interface PendingMove {
  isReplace: boolean;
  keepScreen: boolean;
  isReload: boolean;
}

/** The next address may also be one outside the console. */
type LeaveGuard = (next: NextPlace) => boolean;

export interface NextPlace {
  path: string;
  search: SearchParams;
  /** The page is being closed or loaded anew: the browser itself asks. */
  isClosing: boolean;
  /** By the browser's Back. */
  isBack?: boolean;
  /** Makes the move after all, once nothing holds it back any more. */
  goOn: () => void;
}

/**
 * The console's address: what stands behind "#". Changes made in one go become one move, so that a caller may set
 * the path and then the search.
 */
export class ConsoleLocation {
  /** Still encoded, so that an encoded slash stays what it is. */
  @observable accessor path = "/";
  /** The last move has led back to it. */
  isBack = false;
  @observable accessor #searchText = "";
  #shown = "";
  #visits = 0;
  #pending: PendingMove | null = null;
  #isDisposed = false;
  /** The console's own page; a move to another one leaves the console. */
  #page = browserHistory.location;
  readonly #leaveGuards = new Set<LeaveGuard>();
  readonly #stopListening: () => void;

  constructor(private readonly onMove: (move: Move) => void) {
    this.#set(readHash());
    this.#carryLaunch();
    this.#shown = this.#text;
    const stopFollowing = browserHistory.listen(() => this.#followBrowser());
    // On the device of a class children pick their names over their home.
    const stopNaming = reaction(
      () => accountStore.personId,
      (personId) => {
        const { openedBy } = (this.#page.state ?? {}) as PlaceState;
        if (personId && !openedBy && !this.#isLeft && !isSignInPath(this.path)) this.#write("replace");
      },
    );
    this.#stopListening = () => {
      stopFollowing();
      stopNaming();
    };
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#leaveGuards.clear();
    this.#watchUnload();
    this.#stopListening();
  }

  @computed get search(): SearchParams {
    return readSearch(this.#searchText);
  }

  /** Another number for each path, also for one to which somebody comes back. The move under way counts already. */
  get visit(): number {
    return this.#visits + Number(this.#isElsewhere);
  }

  /** Another part of the page is on show, and the console about to end. */
  get #isLeft(): boolean {
    return browserHistory.location.pathname !== this.#page.pathname;
  }

  get #isElsewhere(): boolean {
    return this.path !== placeOf(this.#shown)[0];
  }

  /** The whole address, to open or share it elsewhere. */
  get absoluteUrl(): string {
    return `${window.location.origin}${window.location.pathname}${window.location.search}#${this.#text}`;
  }

  setPath(path: string, { reload = true } = {}): this {
    this.#schedule({ keepScreen: !reload });
    this.path = asWritten(path);
    return this;
  }

  /** Replaces the whole search part. */
  setSearch(search: SearchInput): this {
    this.#schedule({});
    this.#searchText = writeSearch(search);
    return this;
  }

  /** Changes one search parameter; null removes it. */
  setSearchParam(name: string, value: string | number | boolean | null): this {
    return this.setSearch({ ...this.search, [name]: value });
  }

  /** The move under way takes the place of the current history entry. */
  replace(): this {
    return this.#schedule({ isReplace: true });
  }

  reload(): this {
    return this.#schedule({ isReload: true });
  }

  /**
   * While a guard answers false, nobody leaves: neither by a link, nor by the back button, nor by closing the page.
   * Answers the function that removes it.
   */
  addLeaveGuard(guard: LeaveGuard): () => void {
    this.#leaveGuards.add(guard);
    this.#watchUnload();
    return () => {
      this.#leaveGuards.delete(guard);
      this.#watchUnload();
    };
  }

  /** Asks first where somebody minds. */
  goBack(): void {
    const goOn = () => browserHistory.goBack();
    if (this.#mayLeave({ isBack: true, goOn })) goOn();
  }

  /** Whoever left now would lose what they have made. */
  get holdsWork(): boolean {
    return !this.#mayLeave({ isClosing: true });
  }

  get #text(): string {
    return this.path + this.#searchText;
  }

  #mayLeave({
    path = this.path,
    search = this.search,
    isClosing = false,
    isBack,
    ...next
  }: Partial<NextPlace> = {}) {
    const { goOn = () => this.setPath(path).setSearch({ ...search }) } = next;
    // All of them hear of it: a post may be made within another editor.
    const answers = [...this.#leaveGuards].map((guard) => guard({ path, search, isClosing, isBack, goOn }));
    return !answers.includes(false);
  }

  /** Before the address changes, which some follow at once. */
  #schedule(move: Partial<PendingMove>): this {
    this.isBack = false;
    if (this.#pending) {
      Object.assign(this.#pending, move);
    } else {
      this.#pending = { isReplace: false, keepScreen: false, isReload: false, ...move };
      queueMicrotask(() => this.#commit());
    }
    return this;
  }

  #commit(): void {
    const move = this.#pending;
    this.#pending = null;
    if (!move || this.#isDisposed) return;
    this.#carryLaunch();
    const isSame = this.#text === this.#shown;
    if (isSame && !move.isReload) return;
    // What was still to change about the address leads nobody back to it.
    if (this.#isLeft || !this.#mayLeave()) {
      this.#set(this.#shown);
      return;
    }
    // Nobody goes back into a post that is handed in or given up, nor into that of whoever had the device before.
    const isReplace = isSame || move.isReplace || isCreativeToolsURL(this.#shown);
    this.#arrive();
    // Through the page's own history, which others follow.
    this.#write(isReplace ? "replace" : "push");
    this.#moved({ ...move, isReplace });
  }

  /** The back button, a link with "#…", an address typed by hand, or a screen that leads out of the console. */
  #followBrowser(): void {
    const { location } = browserHistory;
    if (this.#isLeft) {
      const goOn = () => browserHistory.push(location);
      const next = { path: location.pathname, search: readSearch(location.search), goOn };
      if (!this.#mayLeave(next)) this.#write("push");
      return;
    }
    this.#page = location;
    const text = readHash();
    if (text === this.#shown) return;
    const { isBack } = browserHistory;
    // By then it lies just before the page that is shown again.
    const goOn = () => browserHistory.goBack();
    // Who follows the address hears of it only once somebody has really left.
    const [path, searchText] = placeOf(text);
    if (this.#mayLeave({ path, search: readSearch(searchText), isBack, goOn })) {
      // Whoever comes next on a device begins at their own home, whatever the one before had open.
      const isOthers = isOpenedByAnother(location.state);
      const isNew = location.state === null;
      this.isBack = isBack;
      this.#set(isOthers ? "/" : text);
      const isLaunchMissing = this.#carryLaunch();
      this.#arrive();
      if (isLaunchMissing || isOthers || isNew) this.#write("replace");
      this.#moved({ keepScreen: false, isReload: false, isByBrowser: true });
    } else {
      this.#write("push");
    }
  }

  /** Without its launch in the address, the next reload would sign the person out. Answers whether it was missing. */
  #carryLaunch(): boolean {
    const { search } = this;
    if (typeof search.lti_launch_id === "string") setLtiLaunchId(search.lti_launch_id);
    const lti_launch_id = getLtiLaunchId();
    if (!lti_launch_id || search.lti_launch_id) return false;
    this.#searchText = writeSearch({ ...search, lti_launch_id });
    return true;
  }

  #arrive(): void {
    if (this.#isElsewhere) this.#visits++;
    this.#shown = this.#text;
  }

  #write(how: "push" | "replace"): void {
    const { pathname, search } = this.#page;
    const state: PlaceState = { openedBy: accountStore.personId };
    browserHistory[how]({ pathname, search, hash: this.#shown, state });
  }

  #moved(how: Omit<Move, "path" | "search">): void {
    this.onMove({ path: this.path, search: this.search, ...how });
  }

  #set(text: string): void {
    const [path, searchText] = placeOf(text);
    runInAction(() => {
      this.path = path;
      this.#searchText = searchText;
    });
  }

  /** Browsers keep pages that listen for this from coming back at once, so only while somebody minds. */
  #watchUnload(): void {
    if (this.#leaveGuards.size) window.addEventListener("beforeunload", this.#beforeUnload);
    else window.removeEventListener("beforeunload", this.#beforeUnload);
  }

  #beforeUnload = (event: BeforeUnloadEvent): void => {
    if (!isFileComing() && this.holdsWork) event.preventDefault();
  };
}

/** Who was signed in when a place in the browser's history was reached. */
export interface PlaceState {
  openedBy?: string | null;
}

function isOpenedByAnother(state: unknown): boolean {
  const { openedBy } = (state ?? {}) as PlaceState;
  const { personId } = accountStore;
  return Boolean(openedBy && personId && openedBy !== personId);
}

function placeOf(text: string): [path: string, searchText: string] {
  const [path = "", ...search] = text.split("?");
  return [asWritten(path), search.length ? `?${search.join("?")}` : ""];
}

/** What stands behind "#". */
export function readHash(): string {
  return asWritten(window.location.hash.slice(1));
}

/** As the browser writes it, which escapes blanks and letters like "ü". */
function asWritten(path: string): string {
  return new URL(`#${path.startsWith("/") ? path : `/${path}`}`, window.location.href).hash.slice(1);
}
