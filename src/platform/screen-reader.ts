import { AccessibilityInfo } from 'react-native';

let isOn = false;
const note = (on: boolean) => {
  isOn = on;
};
AccessibilityInfo.addEventListener('screenReaderChanged', note);
AccessibilityInfo.isScreenReaderEnabled().then(note, () => undefined);

export const hasScreenReader = () => isOn;
