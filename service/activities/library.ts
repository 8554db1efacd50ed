/*
 * Answers the requests of the activity library: which shelves a person sees, keeping and removing
 * copies, and loading one activity for different audiences. A handler first finds the activity,
 * mostly through `copiableActivity` or `visibleActivity`, then looks for or makes the person's
 * copy where that matters, and ends in `presentActivity`, whose viewer argument settles for whom
 * the activity is drawn. `bookmark` and `removeBookmark` also send `libraryInfo`, read after their
 * change, so that the answer shows the shelf as it now stands.
 */
import type { Activity, LibraryInfo, LibraryTab } from "../../src/core/records/activity";
import { LIBRARY_TABS } from "../../src/core/records/activity";
import {
  activityRow,
  isEducator,
  schoolLibraries,
  viewerOfActivity,
  type ActivityRow,
} from "../access/activities";
import type { ApiRequest } from "../http/api";
import { itemRow } from "../journal/items";
import { presentForEditor } from "../journal/present_for_editor";
import { allow, type PersonSession, type Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { list } from "../http/record_list";
import { classRow } from "../people/rows";
import { managesClass } from "../people/rights";
import type { Service } from "../service";
import { changeActivity, copiableActivity, isShared, noSuchActivity, visibleActivity } from "./activities";
import { copyToLibrary, heldCopy, saveToLibrary } from "./copies";
import { removeActivity } from "./editing";
import { presentActivity, READER } from "./presenters";
import { presentProfile, profileIdOf } from "./profiles";
import { SUBJECTS } from "./subjects";

const PAGES = "pages/activity_library";

/** On small screens the names are the same: they are short. */
const tab = (id: LibraryTab["id"], display_name: string, page: string): LibraryTab => ({
  id,
  display_name,
  mobile_display_name: display_name,
  page_path: `${PAGES}/${page}`,
});

function tabsFor(personId: string, hasSchool: boolean, grade: string): LibraryTab[] {
  // Only the community shelf starts with a grade level, and the school shelf is there only for
  // people with at least one school library.
  return [
    { ...tab(LIBRARY_TABS.community, "Community", "community"), initial_grade_level: grade },
    ...(hasSchool ? [tab(LIBRARY_TABS.school, "School", "school")] : []),
    tab(LIBRARY_TABS.my_library, "My Library", "my_library"),
    { ...tab(LIBRARY_TABS.kivora, "Lessons", "kivora"), show_new_badge: true },
    tab(LIBRARY_TABS.my_profile, "My Profile", `profile/${profileIdOf(personId)}`),
  ];
}

/** The shelves of the library, and what they can be narrowed to. */
export function libraryInfo({ service, db, parameters, session }: ApiRequest<PersonSession>): LibraryInfo {
  const { personId } = session;
  allow(isEducator(db, personId));
  const row = classRow(db, parameters.optionalText("class_id") ?? "");
  // A class lends its grade only to those who manage it. With no such class, somebody else's
  // class, no grade set or the grade "other", the chain ends in "All".
  const ofClass = row && managesClass(db, personId, row.class_id) && classSettings(row.settings).grade_level;
  const grade = ofClass && ofClass !== "other" ? ofClass : "All";
  const { schools, districts } = schoolLibraries(db, personId);
  // The mark is appended as a complete query, as in
  // "pages/activity_library/community?is_lti=true". A tab path that had a query of its own would
  // end up with two question marks.
  const mark = parameters.flag("is_lti") ? "?is_lti=true" : "";
  const tabs = tabsFor(personId, schools.length > 0, grade);
  // `orgs` is there even when it is empty, while the key `districts` is left out altogether when
  // the person has none.
  return {
    tabs: list(tabs.map((shelf) => ({ ...shelf, page_path: shelf.page_path + mark }))),
    initial_tab_id: LIBRARY_TABS.community,
    initial_grade_level: grade,
    subjects: list(SUBJECTS),
    orgs_and_districts: {
      orgs: list(schools.map(({ org_id, name }) => ({ object_id: org_id, display_name: name }))),
      ...(districts.length > 0 && {
        districts: list(
          districts.map(({ district_id, name }) => ({ object_id: district_id, display_name: name })),
        ),
      }),
    },
    all_orgs_and_districts_library_name: "All Schools and Districts",
    public_profile: presentProfile(service, personId),
  };
}

interface SavedActivity {
  duplicated_prompt: Activity;
  library_info: LibraryInfo;
}

/**
 * The author relation is asserted here, not looked up, so callers must pass a row that belongs to
 * the person of the session.
 */
export function presentOwn(service: Service, activity: ActivityRow, { personId }: PersonSession): Activity {
  return presentActivity(service, activity, { relation: "author", personId });
}

/** Keeps a copy in the person's own library. */
export function bookmark(request: ApiRequest<PersonSession>): SavedActivity {
  const { service, session } = request;
  const { activity } = copiableActivity(request);
  const copy = saveToLibrary(service, activity, session.personId);
  return { duplicated_prompt: presentOwn(service, copy, session), library_info: libraryInfo(request) };
}

/**
 * Takes the person's copy off their shelf; they may name it or what it was copied from. What they have written for others,
 * too, stays with those.
 */
export function removeBookmark(request: ApiRequest<PersonSession>): { library_info: LibraryInfo } {
  const { service, db, parameters, session } = request;
  const activity = activityRow(service, parameters.text("prompt_id"));
  // When no activity or no copy is found, neither branch below runs, and the answer is the current
  // library info instead of an error.
  const copy = activity && heldCopy(service, activity, session.personId);
  if (copy && isShared(db, copy.prompt_id)) {
    // The copy leaves its collections and changes its state together. Were only the first write to
    // hold, it would be gone from the collections but still keep its old state.
    db.transaction(() => {
      db.remove("collected_activity", { prompt_id: copy.prompt_id });
      changeActivity(db, copy.prompt_id, { state: "shared" });
    });
  } else if (copy) removeActivity(request, copy);
  return { library_info: libraryInfo(request) };
}

/** A copy to be changed. Until it is saved for the first time it stands nowhere. */
export function createUserCopy(request: ApiRequest<PersonSession>): Pick<SavedActivity, "duplicated_prompt"> {
  const { service, db, parameters, session } = request;
  allow(isEducator(db, session.personId));
  const { activity } = copiableActivity(request);
  // Cut to 500 characters. A missing or empty name is falsy, so the spread below adds no `name`
  // and `copyToLibrary` gets none to apply.
  const name = parameters.optionalText("name")?.slice(0, 500);
  const promptId = db.transaction(() =>
    copyToLibrary(service, activity, session.personId, {
      state: parameters.flag("save_immediately") ? "library" : "new",
      ...(name && { name }),
    }),
  );
  // The row is read again by its id once the transaction is through; the `!` rests on the copy
  // having just been written.
  return { duplicated_prompt: presentOwn(service, activityRow(service, promptId)!, session) };
}

/** An activity of a library, or the copy that the person has of it. */
export function librarySharedActivity(request: ApiRequest<Session>): { prompt: Activity } {
  const { service, parameters, session } = request;
  const copyId = parameters.optionalText("user_prompt_id");
  // A copy named outright has to pass the visibility check under its own id, and
  // `query_for_user_copy` is then not looked at.
  if (copyId) {
    const { activity, viewer } = visibleActivity(request, copyId);
    return { prompt: presentActivity(service, activity, viewer) };
  }
  const { activity, viewer } = visibleActivity(request);
  // The search for a copy comes after the check on the original, and needs a signed-in person.
  // Without a copy the original is shown, with the relation found above.
  const copy =
    parameters.flag("query_for_user_copy") && session.personId
      ? heldCopy(service, activity, session.personId)
      : undefined;
  return {
    prompt: copy
      ? presentActivity(service, copy, { relation: "author", personId: session.personId })
      : presentActivity(service, activity, viewer),
  };
}

/** For somebody who has only its link, and perhaps no account yet. */
export function sharedActivity({ service, db, parameters }: ApiRequest): Activity | undefined {
  const activity = activityRow(service, parameters.text("prompt_id"));
  // The null stands for the session: even somebody who is signed in is judged here by the activity
  // and the share token alone. An unknown id or no viewer gives undefined, not an error.
  const viewer = activity && viewerOfActivity(db, null, activity, parameters.optionalText("share_token"));
  return viewer && presentActivity(service, activity, viewer);
}

/** One activity. */
export function loadActivity(request: ApiRequest<Session>): { prompt: Activity } {
  const { activity, viewer } = visibleActivity(request);
  return { prompt: presentActivity(request.service, activity, viewer) };
}

/** One of the community, for everybody. */
export async function publicActivity(request: ApiRequest): Promise<{ prompt: Activity }> {
  const { activity, viewer } = visibleActivity(request);
  // An activity that belongs to a class is answered as not found unless the viewer is a plain
  // reader. One without a class passes with whatever relation was found.
  if (viewer.relation !== "reader" && activity.class_id) throw noSuchActivity();
  const { service, db, parameters } = request;
  const prompt = presentActivity(service, activity, viewer);
  // Whoever tries it draws on the template.
  const template = parameters.flag("send_web_editing_data") && itemRow(db, activity.template_item_id ?? "");
  if (!template) return { prompt };
  // The template is presented as for a reader, whatever relation the viewer has to the activity.
  // Without the flag, or when the template's row isn't found, the answer has no `template_item`
  // added.
  return { prompt: { ...prompt, template_item: await presentForEditor(service, template, READER) } };
}
