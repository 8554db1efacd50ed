/*
 * Loads the colour schemes that the service offers for a class and shows each as a radio button
 * labelled with its colours. It keeps no choice of its own: the parent passes `current`, and a
 * press leads back to the parent through `onChoose`.
 */
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { SkillsColorScheme } from "../../core/records/classes";
import { useLoaded } from "../../core/store/use_loaded";
import { Radio, RadioGroup } from "../../design/core/radio";
import { ColorSwatches } from "./color_swatches";

interface ColorSchemePickerProps {
  classId: string;
  current: string | undefined;
  /**
   * Gets the whole scheme, looked up by the id that the radio group reports, so the caller has the
   * colours at hand without another request.
   */
  onChoose: (scheme: SkillsColorScheme) => void;
}

/** The colours of ratings. */
export function ColorSchemePicker({ classId, current, onChoose }: ColorSchemePickerProps) {
  const schemes = useLoaded(() =>
    get<RecordList<SkillsColorScheme>>("/api/class/skills_color_schemes", { class_id: classId }),
  );
  return (
    <Show loaded={schemes}>
      {({ objects }) => (
        <RadioGroup
          aria-label="Activities and Skills Color Scheme"
          value={current}
          onChange={(id) => onChoose(objects.find(({ scheme_id }) => scheme_id === id)!)}
        >
          {objects.map(({ scheme_id, color_list }) => (
            <Radio key={scheme_id} value={scheme_id} label={<ColorSwatches colors={color_list} />} />
          ))}
        </RadioGroup>
      )}
    </Show>
  );
}
