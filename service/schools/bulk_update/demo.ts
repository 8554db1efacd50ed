/*
 * Fills two demo schools with sample state for bulk updates. The first only gets a setting
 * switched on; for the second, a small CSV is stored and compared with the school, and the result
 * is kept as a finished preview. The file's id links the stored text, the upload record and the
 * task's parameters, while the task's id links its record to the kept preview text.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { BulkUpdateParam } from "../../../src/core/records/bulk_update";
import { inBackground } from "../../background";
import { keepArtifact } from "../../core/tasks";
import { grantFile, pathOf } from "../../files/stored_files";
import { DEMO } from "../../people/demo";
import { changeSchoolSettings } from "../../people/school_settings";
import type { Service } from "../../service";
import { compareFile } from "./compare";
import { skills } from "./models/skills";
import { PreviewText } from "./preview_text";
import { makePreview } from "./uploads";

const TASK = "task.demo-skills";
/**
 * Without a "Kivora ID" column, a row that matches no existing skill gets an id hashed from the
 * file's id and its row number.
 */
const FILE = "Name,Quick Code,Grade Level\nCounts to 100,M1,K\nReads a map,G1,3\n";

/** One school restricts Kivora's lessons. At the other a colleague has left a preview, so its skills are theirs for now. */
export function makeDemoUpdates(service: Service): void {
  const { db, now } = service;
  changeSchoolSettings(db, DEMO.school, { lesson_restriction_controls_enabled: true });
  const [orgId, adminId, create_date] = [DEMO.school2, DEMO.staff, now()];
  const csvId = grantFile({ service }, "csv");
  mkdirSync(dirname(pathOf(service, csvId)), { recursive: true });
  writeFileSync(pathOf(service, csvId), FILE);
  const preview = new PreviewText();
  // The comparison is lazy: rows are judged only as this loop pulls them, so `seenChanges` and
  // `pieces()` are read afterwards.
  for (const row of compareFile({ service, orgId, adminId }, "skill", { id: csvId, text: FILE }))
    preview.add(row);
  db.put("bulk_upload", {
    csv_s3_id: csvId,
    org_id: orgId,
    person_id: adminId,
    model_type: "skill",
    create_date,
    seen_changes: preview.seenChanges,
  });
  const param: BulkUpdateParam = {
    raw_csv_s3_key: csvId,
    csv_type: skills.csvType,
    auth_user_id: adminId,
    auth_user_email: "staff@kivora.test",
  };
  db.put("task", {
    task_info_id: TASK,
    person_id: adminId,
    org_id: orgId,
    kind: makePreview.name,
    create_date,
    status: "SUCCEED",
    task_mode: "EMAIL_RESULTS",
    polling_interval: 1000,
    param: JSON.stringify(param),
  });
  // So short that it is there at once.
  inBackground(service, "Keeping the preview", () => keepArtifact(service, TASK, preview.pieces()));
}
