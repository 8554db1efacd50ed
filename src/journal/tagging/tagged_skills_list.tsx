/*
 * Draws a searchable list of skills, page by page, in which each skill can be ticked and, unless
 * scores are ignored, rated and edited. All state lives in the choice that the caller passes: the
 * parts read it as observers and send every tick, rating, search and change of page back to it.
 * When no section has skills, a message takes the place of the list, and its wording depends on
 * whether a search was made.
 */
import { observer } from "mobx-react-lite";
import { isMobileScreenSize } from "../../console/device/screen_size";
import { RatingContainer } from "../../console/elements/rating_container";
import type { SkillRecord } from "../../core/records/skill";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Checkbox } from "../../design/core/checkbox";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { Right } from "../../design/icons/right";
import { Search } from "../../design/icons/search";
import type { SkillChoice } from "./skill_choice";
import { SkillPager } from "./skill_pager";
import styles from "./tagged_skills_list.module.css";
import taggingStyles from "./tagging.module.css";

/**
 * Whoever passes the choice owns it. The other props only change how the list looks and what it
 * offers.
 */
interface TaggedSkillsListProps {
  choice: SkillChoice;
  /** Skills are only chosen there, not rated or changed. */
  ignoreScore?: boolean;
  /** The list has half the room. */
  modalSize?: "small";
  /** What the button below says with which one adds a skill. */
  addTitle?: string;
}

/** Chooses and rates skills. */
export const TaggedSkillsList = observer(function TaggedSkillsList({
  choice,
  modalSize,
  addTitle = "+New Skill",
  ...rows
}: TaggedSkillsListProps) {
  // Empty sections go before anything is drawn, so no heading stands alone. Sections that are
  // still null give an empty list too, which leaves it to NoSkills what to show.
  const sections = choice.skillSections?.filter(({ objects }) => objects.length) ?? [];
  // Sets how many page numbers the pager may show: on a mobile screen 3 in the small list and 4
  // otherwise, on larger screens 4 and 8.
  const isSmall = modalSize === "small";
  return (
    <>
      <SearchBar choice={choice} />
      {!sections.length && <NoSkills choice={choice} addTitle={addTitle} />}
      {sections.map(({ name, objects }, index) => (
        // eslint-disable-next-line react/no-array-index-key -- sections have no id
        <section key={index}>
          {name && <h3 className={taggingStyles.heading}>{name}</h3>}
          <ul className={taggingStyles.rows}>
            {objects.map((skill) => (
              <Skill key={skill.id} id={`check-${index}-${skill.id}`} {...{ skill, choice, ...rows }} />
            ))}
          </ul>
        </section>
      ))}
      {choice.pageCount > 1 && (
        <SkillPager
          count={choice.pageCount}
          page={choice.currentPage}
          most={isMobileScreenSize() ? (isSmall ? 3 : 4) : isSmall ? 4 : 8}
          onChange={(page) => void choice.load(page)}
        />
      )}
    </>
  );
});

/**
 * The search is sent by submitting the form, so the Enter key works as well as the button. Typing
 * only changes the text in the choice.
 */
const SearchBar = observer(function SearchBar({ choice }: { choice: SkillChoice }) {
  // The functions are taken off the choice and called without it, so they must not depend on being
  // called as its methods.
  const { searchText, isLoadingItems, type, searchData, clearSkillSearch } = choice;
  return (
    <Form className={styles.search} onSubmit={searchData}>
      <TextField
        aria-label="Search Skills"
        placeholder="Search Skills"
        testId=":skills-search-input"
        value={searchText}
        onChange={({ target }) => type(target.value)}
        startAdornment={isLoadingItems ? <CircularProgress size={20} /> : <Search size={20} />}
        className={styles.field}
      />
      <Button
        type="submit"
        variant="outlined"
        testId=":search-btn"
        disabled={!searchText.trim() || isLoadingItems}
      >
        Search
      </Button>
      {searchText && (
        <ButtonBase className={styles.link} onClick={clearSkillSearch}>
          Clear Search
        </ButtonBase>
      )}
    </Form>
  );
});

type NoSkillsProps = Pick<TaggedSkillsListProps, "choice" | "addTitle">;

/**
 * Chooses between silence, an invitation to add a first skill, and a report that the search found
 * nothing.
 */
const NoSkills = observer(function NoSkills({ choice, addTitle }: NoSkillsProps) {
  const { searchedText, isLoadingItems, clearSkillSearch } = choice;
  // While a request runs, an empty list proves nothing yet, so neither message is shown.
  if (isLoadingItems) return null;
  // This looks at searchedText and not at searchText, which follows the typing in the field.
  // Otherwise the message would claim a result for words that nobody has searched for yet.
  if (!searchedText) {
    return <p className={taggingStyles.empty}>Add your first skill by clicking on {addTitle} below.</p>;
  }
  return (
    <div className={taggingStyles.empty}>
      <h3>No Skills Found</h3>
      <p>Sorry, there are no skills matching “{searchedText}”</p>
      <ButtonBase className={styles.link} onClick={clearSkillSearch}>
        Clear Search
      </ButtonBase>
    </div>
  );
});

/**
 * The id comes from outside because it must be unique on the page, and the same skill may stand in
 * several sections. Skill 7 in the first two gets check-0-7 and check-1-7.
 */
interface SkillProps extends Pick<TaggedSkillsListProps, "choice" | "ignoreScore"> {
  id: string;
  skill: SkillRecord;
}

/**
 * One row of the list. Ticks and scores are looked up by the skill's id, so a skill that stands in
 * two sections shows the same state in both.
 */
const Skill = observer(function Skill({ id, skill, choice, ignoreScore }: SkillProps) {
  // checkedSkills is a map: having an entry means ticked, and the entry may carry a score. A skill
  // without an entry or without a score is shown with a rating of 0.
  const { checkedSkills, skillsRatingScale, scoreColors } = choice;
  return (
    <li className={styles.skill}>
      <Checkbox
        id={id}
        testId=":skill-checkbox"
        checked={checkedSkills.has(skill.id)}
        onChange={() => choice.toggle(skill.id)}
        className={styles.choice}
        label={
          <span className={styles.words}>
            <b data-testid=":skills-name">{skill.display_name}</b>
            <small>{describe(skill)}</small>
          </span>
        }
      />
      {!ignoreScore && (
        <span className={styles.rating}>
          <RatingContainer
            rating={checkedSkills.get(skill.id)?.score ?? 0}
            ratingScale={skillsRatingScale}
            ratingColors={scoreColors}
            updateRatingFn={({ newRating }) => choice.rate(skill.id, newRating)}
          />
          <IconButton
            aria-label={`Edit Skill: ${skill.display_name}`}
            onClick={() => void choice.editSkill(skill)}
          >
            <Right size={20} />
          </IconButton>
        </span>
      )}
    </li>
  );
});

/**
 * Builds the small line under the name from the parts that exist. Math in grade 3 gives "Math -
 * Grade 3", and a school's skill without a school name gives "Math - Grade 3 - School Skill".
 */
function describe({ subject, grade_level, is_org, org_name }: SkillRecord): string {
  // False for skills that are not the school's, and the filter below then drops it. Only a null or
  // undefined name gets the substitute; an empty one is dropped as well.
  const school = is_org && (org_name ?? "School Skill");
  return [subject, `Grade ${grade_level}`, school].filter(Boolean).join(" - ");
}
