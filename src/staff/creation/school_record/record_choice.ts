import { observable, observableRef, runInAction } from "mobx";
import { locationService } from "../../../console/data/location_service";
import { schoolDirectory, type LocatedSchool } from "../../../console/data/school_directory";
import type { Place } from "../../../console/elements/place_picker";
import type { SchoolRecord } from "../../../core/records/school";
import type { SchoolDescription } from "../../../core/records/staff_creation";
import { Loaded } from "../../../core/store/loaded";
import { changedFields } from "../../../core/utils/changes";
import { ask, tell } from "../../../design/dialogs/ask";

export type RecordView = "schoolSearch" | "schoolEntry" | "selectedSchool";

/** Where a school is, in the words of those who look after customers. */
export type SchoolAddress = Partial<Record<"name" | "street" | "city" | "state" | "zip" | "country", string>>;

/** The directory's own; some schools have more than others. */
type FoundSchool = SchoolRecord & Partial<SchoolDescription>;

const FIRST_SHOWN = 10;
const MORE_SHOWN = 5;
const FURTHER_FIELDS = ["latitude", "longitude", "category", "fb_id", "likes"] as const;

const BLANK_FORM: SchoolDescription = {
  school_record_id: null,
  school_name: "",
  street: "",
  city: "",
  state: "",
  stateCode: "",
  zip: "",
  country: "",
  countryCode: "",
};

/** Which school of the directory a school account belongs to: found there, or described by hand. */
export class RecordChoice {
  /** For the page to save. Nothing until a school was chosen. */
  @observableRef accessor record: SchoolDescription | undefined;
  /** What the account has had so far. */
  @observableRef accessor current: SchoolRecord | undefined;
  @observable accessor view: RecordView = "schoolSearch";
  @observable accessor typed = "";
  @observableRef accessor found: Loaded<LocatedSchool[]> | undefined;
  @observable accessor shownCount = FIRST_SHOWN;
  @observable accessor chosenId: string | undefined;
  /** A school that the directory lacks. */
  @observableRef accessor entered: SchoolDescription = BLANK_FORM;
  readonly address: SchoolAddress | undefined;
  /** The chosen one as the directory had it last. */
  #stored: SchoolDescription = BLANK_FORM;

  constructor(
    { name, street, city, state, zip, country }: SchoolAddress,
    /** The account exists, and would lose its school. */
    readonly isUpdating: boolean,
  ) {
    const address = { name, street, city, state, zip, country };
    if (Object.values(address).some(Boolean)) this.address = address;
  }

  /** Once countries have their names. */
  begin(): void {
    const { name = "", country = "", state = "", ...others } = this.address ?? {};
    const place = country || state ? inWords(country, state) : likelyPlace();
    this.entered = { ...BLANK_FORM, ...others, school_name: name, ...place };
    if (name) this.search(name);
  }

  type = (typed: string): void => {
    this.typed = typed;
  };

  search = (name = this.typed): void => {
    const wanted = name.trim();
    if (!wanted) {
      void tell({ title: "Enter School Name", message: "Please enter your school name to search" });
      return;
    }
    runInAction(() => {
      Object.assign(this, { typed: name, chosenId: undefined, shownCount: FIRST_SHOWN });
      this.found = new Loaded(() => schoolDirectory.searchForSchools(wanted));
    });
  };

  showMore = (): void => {
    this.shownCount += MORE_SHOWN;
  };

  open = async (view: RecordView): Promise<void> => {
    if (view === this.view) return;
    const isLosing = this.isUpdating && view !== "selectedSchool";
    const message = "Existing school association will be lost if you select a new school and update the org!";
    if (isLosing && !(await ask({ message }))) return;
    this.view = view;
  };

  choose = (school: FoundSchool): void => {
    this.#select(describe(school));
    this.chosenId = school.school_record_id;
  };

  /** The one that the account has. */
  present(school: SchoolRecord): void {
    const record = describe(school);
    const { school_name, street, city, state, stateCode, zip, country, countryCode } = record;
    runInAction(() => {
      this.current = school;
      this.entered = {
        ...BLANK_FORM,
        school_name,
        street,
        city,
        state,
        stateCode,
        zip,
        country,
        countryCode,
      };
    });
    this.#select(record);
  }

  enter = (changes: Partial<SchoolDescription>): void => {
    this.entered = { ...this.entered, ...changes };
  };

  chooseEntered = (): void => {
    this.#select({ ...this.entered, school_record_id: null });
  };

  #select(record: SchoolDescription): void {
    this.#stored = record;
    runInAction(() => Object.assign(this, { record, view: "selectedSchool" }));
  }

  /** In place, once a school is chosen. */
  change = (changes: Partial<SchoolDescription>): void => {
    this.record = { ...this.record!, ...changes };
  };

  /** What a colleague has changed in the directory meanwhile stays. */
  async renew(): Promise<void> {
    const id = this.record?.school_record_id;
    if (!id) return;
    const newest = describe(await schoolDirectory.loadSchool(id));
    if (this.record!.school_record_id !== id) return;
    this.change({ ...newest, ...changedFields(this.#stored, this.record!) });
    this.#stored = newest;
  }

  /** The account's by now. Whoever has chosen another one here means that. */
  follow(school: SchoolRecord | undefined): void {
    const [before, chosen] = [this.current, this.record].map((one) => one?.school_record_id);
    if (school && chosen === before && chosen !== school.school_record_id) this.present(school);
  }

  /** The directory has it now, and the next try changes that. */
  keep(school: SchoolRecord): void {
    this.change({ school_record_id: school.school_record_id });
    this.#stored = describe(school);
  }

  clear(): void {
    runInAction(() => {
      const nothing = Object.fromEntries(FURTHER_FIELDS.map((field) => [field, ""]));
      this.record = { ...BLANK_FORM, ...nothing };
      Object.assign(this, { current: undefined, view: "schoolSearch" });
      Object.assign(this, { typed: "", found: undefined, chosenId: undefined });
      this.entered = { ...BLANK_FORM, ...likelyPlace() };
    });
  }
}

export const inCountry = ({ name, code }: Place): Partial<SchoolDescription> => ({
  country: name,
  countryCode: code,
  state: "",
  stateCode: "",
});

export const inRegion = ({ name, code }: Place): Partial<SchoolDescription> => ({
  state: name,
  stateCode: code,
});

/** The form takes what the school has, and nothing of the one before. */
function describe(school: FoundSchool): SchoolDescription {
  const { school_record_id, name, street, city = "", state, zip, country, countryCode, stateCode } = school;
  const further = FURTHER_FIELDS.flatMap((field) =>
    school[field] === undefined ? [] : [[field, school[field]]],
  );
  return {
    school_record_id,
    school_name: name,
    street,
    city,
    zip,
    ...inWords(countryCode ?? country, stateCode ?? state),
    ...(Object.fromEntries(further) as Partial<SchoolDescription>),
  };
}

/** Either comes as a name or as a code. */
function inWords(
  country: string,
  state = "",
): Pick<SchoolDescription, "country" | "countryCode" | "state" | "stateCode"> {
  const name = locationService.countryNameForCountryCode(country) ?? country;
  const known = locationService.getCountryMatchingName(name);
  const region = locationService
    .regionsForCountryCode(known?.code)
    ?.find((one) => [one.code, one.name].some((word) => word.toLowerCase() === state.toLowerCase()));
  return {
    country: known?.name ?? name,
    countryCode: known?.code,
    state: region?.name ?? state,
    stateCode: region?.code,
  };
}

const likelyPlace = () => inWords(schoolDirectory.likelyCountry() ?? "");
