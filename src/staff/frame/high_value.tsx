import { useState } from "react";
import { Checkbox } from "../../design/core/checkbox";

interface HighValueProps {
  name: string;
  isOn: boolean;
  /** Ends when the service has answered; the row says how. */
  save: (isOn: boolean) => Promise<void>;
}

/** Shows what was pressed while the service is asked, and then what holds. */
export function HighValue({ name, isOn, save }: HighValueProps) {
  const [wanted, setWanted] = useState<boolean>();
  return (
    <Checkbox
      aria-label={`High value: ${name}`}
      checked={wanted ?? isOn}
      disabled={wanted !== undefined}
      onChange={(_, next) => {
        setWanted(next);
        void save(next).finally(() => setWanted(undefined));
      }}
    />
  );
}
