/*
 * Gives the makers of test mails the people, class, school and texts that a request names. Nothing
 * is looked up before it is asked for, so a mail needs only the parameters that it reads. The
 * getters look things up anew at each use.
 */
import type { Database } from "../../database/database";
import { personRow, type ClassRow, type PersonRow } from "../../people/rows";
import { requestedClass } from "../../people/requested_class";
import type { Service } from "../../service";
import { requestedSchool } from "../people/place_repairs";
import { findPerson, foundPerson } from "../people/found_person";
import type { StaffRequest } from "../rights";

/**
 * The order counts: the first name that was sent gives the subject, so a person goes before a
 * class.
 */
const SUBJECTS = ["person_id_or_email", "person_id", "email", "class_id", "org_id", "child_id"];

/** Whom and what a test mail is about, as staff have typed it. */
export class TestMailRequest {
  readonly service: Service;
  readonly db: Database;

  constructor(private readonly request: StaffRequest) {
    this.service = request.service;
    this.db = request.db;
  }

  /** By id or address. */
  person(name = "person_id_or_email"): PersonRow {
    return foundPerson(this.request, name);
  }

  optionalPerson(name: string): PersonRow | undefined {
    // Only a parameter that wasn't sent gives undefined; one that was sent is looked up like any
    // other person.
    return this.request.parameters.has(name) ? this.person(name) : undefined;
  }

  /** Who asks. */
  get staff(): PersonRow {
    return personRow(this.db, this.request.session.personId)!;
  }

  get schoolClass(): ClassRow {
    return requestedClass(this.request);
  }

  get school(): { org_id: string; name: string } {
    return requestedSchool(this.request);
  }

  text(name: string): string {
    return this.request.parameters.text(name).trim();
  }

  flag(name: string): boolean {
    return this.request.parameters.flag(name);
  }

  /** Under which it is noted that the mail went out. */
  get subjectId(): string {
    const { parameters } = this.request;
    // With none of the subjects sent, the type of the mail stands in. An address that belongs to
    // somebody becomes that person's id, while a class id, which finds no person, stays as typed.
    const typed = parameters.text(SUBJECTS.find((name) => parameters.has(name)) ?? "test_type").trim();
    return findPerson(this.db, typed)?.person_id ?? typed;
  }
}
