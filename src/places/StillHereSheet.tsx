import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { placeLabel } from '@/core/home/calculation';
import { isSamePlace, withPlaceOf } from '@/core/places/naming';
import { withStillHereKept } from '@/core/places/travel';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { saveMove } from './last-move';
import { type LocateOutcome, locateNow } from './locate';
import type { SheetTurn, StillHere } from './use-travel-ask';

const LONG_TOAST_MS = 6000;

/** Asks whether the user has travelled: the phone's clock is no longer that of their place. */
export function StillHereSheet({ question, texts, open, leave, onGone }: StillHere & SheetTurn) {
  const i18n = useI18n();
  const [locating, setLocating] = useState(false);
  const [line, setLine] = useState('');

  const keep = () => {
    if (!device.update((records) => withStillHereKept(records, question.key))) return;
    leave(() => toast(texts.kept));
  };
  const follow = (now: Settings) => (now.followLocation ? now : { ...now, followLocation: true });
  const answer = (found: LocateOutcome, before: Settings) => {
    if (found.kind === 'moved') {
      const { move } = found;
      // Locating takes a while, in which the user may have chosen another place.
      const change = (now: Settings) =>
        isSamePlace(now.location, before.location) ? follow(withPlaceOf(move)(now)) : now;
      const to = move.location.label;
      if (!saveMove(change, { from: placeLabel(before, i18n), to })) return;
      leave(() => toast(i18n.t('settings.location.followClosed.moved.title', { place: to })));
    } else if (found.kind === 'same') {
      if (!settings.update(follow)) return;
      device.update((records) => withStillHereKept(records, question.key));
      leave(() => toast(texts.same, LONG_TOAST_MS));
    } else {
      setLine(i18n.t(found.kind === 'denied' ? 'location.denied' : 'location.failed'));
    }
  };
  const locate = async () => {
    setLocating(true);
    setLine('');
    const before = settings.read();
    const found = await locateNow(before, i18n).catch((error): LocateOutcome => {
      log('locate-failed', error);
      return { kind: 'nofix' };
    });
    setLocating(false);
    answer(found, before);
  };

  return (
    <Sheet open={open} onClose={() => leave()} onGone={onGone} title={texts.title}>
      <View testID="travel.stillHere" style={styles.body}>
        <Text style={text.lead}>{texts.body}</Text>
        <View style={styles.pair}>
          <Clock label={texts.prayerLabel} time={texts.prayerTime} note={texts.prayerNote} />
          <Clock label={texts.clockLabel} time={texts.clockTime} note={texts.clockNote} />
        </View>
        <Button caps label={texts.use} onPress={locate} busy={locating} testID="travel.use" />
        <Button caps outlined label={texts.keep} onPress={keep} disabled={locating} testID="travel.keep" />
        {line !== '' && (
          <LiveText testID="travel.line" style={[text.lead, { color: color.gold }]}>
            {line}
          </LiveText>
        )}
        <Text style={text.help}>{texts.fine}</Text>
      </View>
    </Sheet>
  );
}

const Clock = ({ label, time, note }: { label: string; time: string; note: string }) => (
  <View accessible role="group" aria-label={`${label} ${time}, ${note}`} style={styles.clock}>
    <FitText lines={1} least={0.7} style={styles.label}>
      {label}
    </FitText>
    <Text style={text.bigFigure}>{time}</Text>
    <Text style={text.help}>{note}</Text>
  </View>
);

const styles = StyleSheet.create({
  body: { gap: 14, paddingBottom: 8 },
  pair: { flexDirection: 'row', gap: 12, marginVertical: 4 },
  clock: {
    flex: 1,
    gap: 4,
    padding: 14,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  label: { ...text.label, minHeight: 16, letterSpacing: 1, color: color.goldLine },
});
