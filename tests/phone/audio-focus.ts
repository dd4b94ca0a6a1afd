/** An app with a sound, or the phone with a call. */
export type Sounder = {
  isCall?: boolean;
  /** Whether its sound is over soon. Others then wait for that. */
  isBrief: boolean;
  tell(change: FocusChange): void;
};
export type FocusChange = 'lost' | 'lent' | 'back';

/** Which app may sound: the last one that has asked. Android tells the others (`AudioManager.requestAudioFocus`). */
export class AudioFocus {
  /** Those that wait for it, and last the one that has it. */
  private sounders: readonly Sounder[] = [];

  get isInCall() {
    return this.sounders.at(-1)?.isCall === true;
  }

  /** Returns false during a call, after which the focus comes by itself. */
  request(sounder: Sounder): boolean {
    const others = this.sounders.filter((each) => each !== sounder);
    const before = others.at(-1);
    if (before?.isCall) {
      this.sounders = [...others.slice(0, -1), sounder, before];
      return false;
    }
    this.sounders = sounder.isBrief ? [...others, sounder] : [sounder];
    if (sounder.isBrief) before?.tell('lent');
    else for (const each of others) each.tell('lost');
    return true;
  }

  abandon(sounder: Sounder) {
    const had = this.sounders.at(-1) === sounder;
    this.sounders = this.sounders.filter((each) => each !== sounder);
    if (had) this.sounders.at(-1)?.tell('back');
  }
}
