/** What Kivora's staff keep of the world's schools. Texts that nobody has filled in are empty. */

/** So many are found at once. */
export const MOST_RECORDS = 100;

/** A school of the directory. Its places have names here, not codes. */
export interface StaffSchoolRecord {
  school_record_id: string;
  name: string;
  street: string;
  city: string;
  state: string;
  zip: string;
  country: string;
  /** The school to which it belongs. */
  parent_id: string;
  external_id: string;
  national_id: string;
  website: string;
  /** Its account at Kivora. */
  org: string;
  is_closed: boolean;
}

/** One of two that may be the same school, with what its classes do. */
export interface ComparedSchool extends StaffSchoolRecord {
  /** Seconds since 1970. */
  create_date?: number;
  approx_28d_items: number;
  approx_total_class_items: number;
  approx_num_active_classes: number;
  approx_num_total_classes: number;
  approx_total_class_students: number;
  approx_total_class_parents: number;
}

/** GET /api/admin/get_school_merge */
export interface SchoolMerge {
  school_a: ComparedSchool;
  school_b: ComparedSchool;
}
