import { accountStore } from "../../core/account/account_store";
import type { AccountToOpen } from "../../core/account/open_account";

/** Where somebody without classes, children and schools finds what to do next. */
const EMPTY_HOME = "/empty_user";

/** The first screen of the current role. */
export function getAccountHomePath(): string {
  switch (accountStore.currentRole) {
    case "teacher": {
      const classId = accountStore.getUserClassId();
      return classId ? `/class/${encodeURIComponent(classId)}` : EMPTY_HOME;
    }
    case "student":
      return getStudentHomePath(accountStore.personId, accountStore.getUserClassId());
    case "parent":
      return accountStore.getChildrenIds().length ? "/family/feed" : EMPTY_HOME;
    case "org_admin": {
      const district = accountStore.districtSummaryList[0];
      if (district) return `/district/${encodeURIComponent(district.district_id)}`;
      const school = accountStore.adminOrgSummaryList[0];
      return school ? `/org/${encodeURIComponent(school.org_id)}` : EMPTY_HOME;
    }
    default:
      return EMPTY_HOME;
  }
}

/** The same of an account that the device has stored, before the service has said more. Not everybody's can be told. */
export function guessAccountHome({ role, personId, classId, lastAccessedClassId }: AccountToOpen): string {
  if (role === "teacher" && lastAccessedClassId) return `/class/${encodeURIComponent(lastAccessedClassId)}`;
  if (role === "student") return getStudentHomePath(personId, classId ?? lastAccessedClassId);
  return role === "parent" ? "/family/feed" : "/";
}

/** Whoever has a name on the device begins with what there is to do; a shared device shows the class's journal. */
export function getStudentHomePath(personId?: string | null, classId?: string | null): string {
  if (!classId) return EMPTY_HOME;
  const id = encodeURIComponent(classId);
  if (!personId) return `/student/feed/${id}`;
  const isShared = accountStore.isClassCodeSharedStudent();
  return `/activities/class/${id}${isShared ? "" : "/display/pending"}`;
}
