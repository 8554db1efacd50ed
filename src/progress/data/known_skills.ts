import { computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import type { SkillRecord, SkillsInfo } from "../../core/records/skill";
import { TypingPause } from "../../core/utils/typing_pause";

const SKILLS_INFO = "/api/skills/skills_info";
const MOST_AT_ONCE = 100;
const MOST_FOUND = 10;

/** Skills by their ids, for all who name them. Each is asked for once; what doesn't come stays without a name. */
export class KnownSkills {
  readonly #skills = observable.map<string, SkillRecord>(undefined, { deep: false });
  /** Those of the class; nothing until they have come. */
  @observableRef accessor #classIds: readonly string[] | null = null;
  readonly #asked = new Set<string>();
  readonly #typing = new TypingPause(500);

  constructor(private readonly classId: string) {}

  find(id: string): SkillRecord | undefined {
    return this.#skills.get(id);
  }

  get all(): SkillRecord[] {
    return [...this.#skills.values()];
  }

  /** With which the class has been tagged; nothing until they have come. */
  @computed get ofClass(): SkillRecord[] | undefined {
    return this.#classIds?.map((id) => this.#skills.get(id)!);
  }

  /** Resolves when they are there. Without them one can still search: a failure leaves an empty list. */
  async loadClass(): Promise<void> {
    const request = get<SkillsInfo>(SKILLS_INFO, {
      class_id: this.classId,
      all_skills: false,
      use_class_grade_level: false,
      include_archived: false,
      get_class_recent_skills: true,
    });
    const skills = (await orTell(request))?.skills ?? [];
    this.take(skills);
    this.#classIds = skills.map(({ id }) => id);
  }

  addToClass(skill: SkillRecord): void {
    this.take([skill]);
    this.#classIds = [...(this.#classIds ?? []), skill.id];
  }

  take(skills: readonly SkillRecord[]): void {
    runInAction(() => skills.forEach((skill) => this.#skills.set(skill.id, skill)));
  }

  /** Asks for those that are unknown. */
  async need(ids: Iterable<string>): Promise<void> {
    const unknown = [...new Set(ids)].filter((id) => !this.#skills.has(id) && !this.#asked.has(id));
    for (let start = 0; start < unknown.length; start += MOST_AT_ONCE) {
      const some = unknown.slice(start, start + MOST_AT_ONCE);
      some.forEach((id) => this.#asked.add(id));
      const reply = await this.#ask({ skills_ids: some.join(","), get_specific_skills: true });
      if (reply) this.take(reply.skills ?? []);
      // Next time again.
      else some.forEach((id) => this.#asked.delete(id));
    }
  }

  /** Looks among all skills, once somebody has stopped typing. */
  search(text: string): void {
    this.#typing.cancel();
    if (!text) return;
    this.#typing.after(async (isLatest) => {
      const reply = await this.#ask({
        all_skills: true,
        use_class_grade_level: false,
        search_term: text,
        include_archived: true,
        count: MOST_FOUND,
      });
      const found = reply?.sections.find(({ name }) => name === "All")?.objects;
      if (found && isLatest()) this.take(found);
    });
  }

  /** Names and further choices are extras: nobody is told when they don't come. */
  #ask(params: object): Promise<SkillsInfo | undefined> {
    return get<SkillsInfo>(SKILLS_INFO, { class_id: this.classId, ...params }).catch(() => undefined);
  }
}
