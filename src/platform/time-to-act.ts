import { AccessibilityInfo } from 'react-native';
import { LONGER, type TimeToAct } from './time-to-act.types';

let hasScreenReader = false;
const note = (isOn: boolean) => {
  hasScreenReader = isOn;
};
AccessibilityInfo.addEventListener('screenReaderChanged', note);
AccessibilityInfo.isScreenReaderEnabled().then(note, () => undefined);

export const timeToAct = ((ms) => (hasScreenReader ? LONGER * ms : ms)) satisfies TimeToAct;
