import type { Device } from '../device';
import { BAR } from './android-style';
import type { View } from './view';

/** Above the system's bar: only that is told. */
const HEIGHT = 300;
const SLIDE_MS = 100;

/**
 * The keyboard lies over the app, which is only told its height (`ReactRootView.java`: `checkForKeyboardEvents`). Going
 * back closes it, but leaves its field focused.
 */
export class Keyboard {
  isOpen = false;
  /** How much of the screen it covers. */
  readonly height = HEIGHT + BAR;
  private field: View | null = null;
  private text = '';
  private changes = 0;

  constructor(
    private readonly device: Device,
    private readonly send: (view: View, event: string, details?: object) => void,
  ) {}

  /** For a touched field, and for one that the app focuses (`ReactEditText.kt`: `requestFocusProgrammatically`). */
  focus(field: View) {
    if (this.field?.tag !== field.tag) {
      this.leaveField();
      this.field = field;
      this.text = String(field.props.text ?? '');
      this.send(field, 'topFocus');
    }
    this.show(true);
  }

  type(text: string) {
    if (!this.field) return;
    this.text = text;
    this.changes += 1;
    this.send(this.field, 'topChange', { text, eventCount: this.changes });
  }

  blur(field: View) {
    if (this.field?.tag !== field.tag) return;
    this.leaveField();
    this.show(false);
  }

  /** The keyboard goes with its field, also when another screen covers it (`ScreenContainer.kt`: `removeView`). */
  check(isDrawn: (field: View) => boolean, isCovered: (field: View) => boolean) {
    const { field } = this;
    if (!field) return;
    if (isCovered(field)) return this.blur(field);
    if (isDrawn(field)) return;
    this.field = null;
    this.show(false);
  }

  /** Android closes the keyboard when a window opens, unless that focuses a field of its own. */
  enterWindow(has: (field: View) => boolean) {
    if (this.field && !has(this.field)) this.show(false);
  }

  private leaveField() {
    const { field, text } = this;
    this.field = null;
    if (!field) return;
    this.send(field, 'topBlur');
    this.send(field, 'topEndEditing', { text });
  }

  /** Opens or closes the keyboard. The app hears of it once it stands. */
  show(isOpen: boolean) {
    if (isOpen === this.isOpen) return;
    this.isOpen = isOpen;
    const height = isOpen ? HEIGHT : 0;
    const [width, whole] = this.device.look.size;
    const endCoordinates = { height, width, screenX: 0, screenY: whole - BAR - height };
    this.device.clock.after(SLIDE_MS, () => {
      this.device.emit(isOpen ? 'keyboardDidShow' : 'keyboardDidHide', { endCoordinates, duration: 0 });
    });
  }
}
