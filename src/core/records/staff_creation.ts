/** An administrator to be. All of them travel as the text of `{"admins": […]}`. */
export interface NewAdmin {
  admin_email: string;
  admin_first_name: string;
  admin_last_name: string;
}

/** POST /api/school/create_school_record, edit_school_record: what the directory is to know of a school. */
export interface SchoolDescription {
  /** Null for a school that the directory lacks. */
  school_record_id: string | null;
  school_name: string;
  street?: string;
  city: string;
  /** Names for people to read; where there is a code, it is sent in their place. */
  state?: string;
  stateCode?: string;
  zip?: string;
  country: string;
  countryCode?: string;
  latitude?: number | "";
  longitude?: number | "";
  category?: string;
  fb_id?: string;
  likes?: number | "";
}

/** GET /api/district/search_districts answers a list of them. */
export interface FoundDistrict {
  id: string;
  name: string;
}
