import type { Device } from '../device';
import type { Screen } from '../screen';
import type { View } from './view';

const FRAME_MS = 16;
/** What has just opened takes no touch yet. */
const SETTLED_MS = 600;
/** Longer than an ayah is held until its sheet opens. */
const HOLD_MS = 700;
const DRAG_FRAMES = 20;

/** A finger of the user. */
export class Finger {
  constructor(
    private readonly device: Device,
    private readonly screen: Screen,
  ) {}

  /** Taps a view twice. Both touches reach it, as the phone finds them their view before the app has answered. */
  async tapTwice(view: View) {
    await this.device.clock.pass(SETTLED_MS);
    const touch = this.layOn(view);
    for (const event of ['topTouchStart', 'topTouchEnd', 'topTouchStart', 'topTouchEnd']) {
      touch(event);
      await new Promise(setImmediate);
    }
  }

  /** Holds a view in its middle, or `x` from its left. */
  async hold(view: View, x?: number) {
    await this.device.clock.pass(SETTLED_MS);
    const touch = this.layOn(view, x);
    touch('topTouchStart');
    await this.device.clock.pass(HOLD_MS);
    touch('topTouchEnd');
  }

  /**
   * Moves a list. Unless the finger is lifted, as Android takes it away for its swipe home, the app doesn't hear of the
   * drag's end (`ReactScrollView.java`: `onTouchEvent`).
   */
  async drag(view: View, by: number, isLifted = true) {
    const { screen, device } = this;
    const touch = this.layOn(view);
    touch('topTouchStart');
    await device.clock.pass(FRAME_MS);
    const list = screen.lists.get(view.tag);
    if (!list) throw new Error('Only a list can be dragged');
    screen.send(view, 'topScrollBeginDrag', list.position());
    touch('topTouchCancel');
    for (let frame = 0; frame < DRAG_FRAMES; frame += 1) {
      screen.scroll(list, by / DRAG_FRAMES);
      await device.clock.pass(FRAME_MS);
    }
    await device.clock.pass(2 * FRAME_MS); // the app hears of the last move
    if (isLifted) screen.send(view, 'topScrollEndDrag', list.position());
  }

  /** Finds what is there in a view. Returns how to tell it of the touch. */
  private layOn(view: View, x?: number) {
    const { send, drawn, touchedAt } = this.screen;
    const place = drawn.rectOf(view.tag);
    if (!place) throw new Error(`${view.props.testID ?? view.name} isn’t on the screen`);
    const { left, top, right, bottom } = place;
    const [pageX, pageY] = [x === undefined ? (left + right) / 2 : left + x, (top + bottom) / 2];
    const touched = touchedAt(pageX, pageY);
    return (event: string) => {
      if (!touched) return;
      const [locationX, locationY] = touched.at;
      const timestamp = this.device.clock.uptime();
      const finger = {
        identifier: 1,
        target: touched.view.tag,
        timestamp,
        pageX,
        pageY,
        locationX,
        locationY,
      };
      const touches = event === 'topTouchStart' ? [finger] : [];
      send(touched.view, event, { ...finger, touches, changedTouches: [finger] });
    };
  }
}
