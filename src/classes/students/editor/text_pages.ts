import type { StudentRecord } from "../../../core/records/class_info";

interface TextField {
  placeholder: string;
  read: (student: StudentRecord) => string;
  /** Names the link that brings the saved text back. */
  undo?: string;
  /** Names that a roster brings are changed there. */
  isOfRoster?: boolean;
  /** The way back leaves what one has typed. */
  isSavedByEnterOnly?: boolean;
}

/** The pages that are one field each. */
export const TEXT_PAGES = {
  editName: {
    placeholder: "Enter Student Name",
    read: ({ display_name }) => display_name,
  },
  editStudentFirstName: {
    placeholder: "Enter Student First Name",
    read: ({ first_name = "" }) => first_name,
    isOfRoster: true,
  },
  editStudentLastName: {
    placeholder: "Enter Student Last Name",
    read: ({ last_name = "" }) => last_name,
    isOfRoster: true,
  },
  editEmail: {
    placeholder: "Enter Student Email",
    read: ({ email = "" }) => email,
    undo: "Revert",
  },
  editOrgId: {
    placeholder: "Enter a Student ID",
    read: ({ org_person_id = "" }) => org_person_id,
    undo: "Reset",
  },
  editCleverIds: {
    placeholder: "Enter comma separated Clever IDs",
    read: ({ clever_ids = [] }) => clever_ids.join(","),
    undo: "Reset",
    isSavedByEnterOnly: true,
  },
  editClasslinkIds: {
    placeholder: "Enter comma separated Classlink IDs",
    read: ({ classlink_ids = [] }) => classlink_ids.join(","),
    undo: "Reset",
    isSavedByEnterOnly: true,
  },
} satisfies Record<string, TextField>;

export type TextPage = keyof typeof TEXT_PAGES;

export const textField = (page: TextPage): TextField => TEXT_PAGES[page];
