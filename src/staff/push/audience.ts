import { action, computed, observable, observableRef } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get, post } from "../../core/api/request";
import {
  payloadFault,
  type PushAudience,
  type PushPayload,
  type PushPerson,
  type PushPreview,
} from "../../core/records/staff_push";
import type { TaskInfo } from "../../core/records/tasks";
import { climbing, FollowedTask } from "../../core/tasks/followed_task";
import { tell } from "../../design/dialogs/ask";
import { staffSettings } from "../staff_settings";
import { TaskDialog } from "./task_dialog";

const ADDRESS = "/api/admin/tool/send_user_push";

export type AudiencePage = "source" | "emails" | "constraints" | "preview" | "payload" | "generating";

/** The service compares domains from their end, so they are written back to front. */
const FIRST_CONSTRAINTS = [
  { type: "filter", field: "base__stat_filter_status", value: 1 },
  { type: "filter", field: "domain", value: Array.from(staffSettings.push.domain).toReversed().join("") },
];

/** Who gets a push and what it says, up to the service's table of them. */
export class Audience extends TaskDialog<AudiencePage, PushAudience> {
  protected readonly lastPage = "generating";
  @observable accessor constraints = JSON.stringify(FIRST_CONSTRAINTS, null, 4);
  @observableRef accessor file: File | undefined;
  @observableRef accessor preview: { count: number; results: PushPerson[] } = { count: 0, results: [] };
  @observableRef accessor payload: PushPayload = {
    send_to_ios: true,
    send_to_android: false,
    send_to_rozoruviv_app: true,
    send_to_parent_app: false,
    payload_item_id: staffSettings.push.itemId,
    payload_message: staffSettings.push.message,
    user_role: "",
  };
  @observable accessor outcome = "";
  #isFromFile = false;

  readonly task = new FollowedTask<PushAudience>(climbing(20, 30));

  @computed get isValid(): boolean {
    try {
      return Array.isArray(JSON.parse(this.constraints));
    } catch {
      return false;
    }
  }

  useFile = action(() => {
    this.#isFromFile = true;
    this.open("payload");
  });

  previewUsers = () =>
    this.once(async () => {
      const reply = await orTell(
        get<PushPreview>(`${ADDRESS}/preview_users`, { filters_in_json: this.constraints }),
      );
      // They have gone back meanwhile.
      if (this.page !== "constraints") return;
      if (reply?.status === "error") {
        await tell({ title: "Invalid Constraints", message: reply.message });
      } else if (reply) {
        this.preview = reply.response;
        this.#isFromFile = false;
        this.open("preview");
      }
    });

  change(changes: Partial<PushPayload>): void {
    this.payload = { ...this.payload, ...changes };
  }

  sendToMe = () =>
    this.once(async () => {
      const fault = payloadFault(this.payload);
      if (fault) {
        await tell({ title: "Invalid Payload", message: fault });
        return;
      }
      this.outcome = "";
      const reply = await orTell(post<{ message: string }>(`${ADDRESS}/preview_payload`, this.payload));
      if (reply) this.outcome = reply.message;
    });

  backFromPayload = () => this.returnTo(this.#isFromFile ? "emails" : "preview");

  generate = () => {
    const body = new FormData();
    if (this.#isFromFile) body.set("file", this.file!);
    else body.set("filters_in_json", this.constraints);
    this.task.start(post<TaskInfo>(`${ADDRESS}/generate_csv`, null, { query: this.payload, body }));
    this.open("generating");
  };

  backFromGenerating = () => {
    this.task.stop();
    this.returnTo("payload");
  };
}
