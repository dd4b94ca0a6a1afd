import { useState } from 'react';
import { LogSheet } from './LogSheet';
import { PlanSheet } from './PlanSheet';
import { closePlanSheets, requestedSheet } from './sheets';

/** The sheets of the reading plans, for all screens. */
export function PlanSheets() {
  const asked = requestedSheet.use();
  // Keeps the last sheet while it slides out.
  const [shown, setShown] = useState(asked);
  if (asked && asked !== shown) setShown(asked);
  if (!shown) return null;
  const Shown = shown.sheet === 'plan' ? PlanSheet : LogSheet;
  return (
    <Shown
      key={`${shown.sheet} ${shown.reading}`}
      reading={shown.reading}
      open={asked !== null}
      onClose={closePlanSheets}
      onGone={() => setShown(null)}
    />
  );
}
