import { StyleSheet, View } from 'react-native';
import { withTimesMovedAsked } from '@/core/places/travel';
import { Text } from '@/src/platform/text';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { askFollowClosed, followClosedProblem } from './location-always';
import type { SheetTurn, TimesMoved } from './use-travel-ask';

const LONG_TOAST_MS = 6000;

/** Shown after the times have moved with the phone. Offers to do that while the app is closed, too. */
export function TimesMovedSheet({ texts, open, leave, onGone }: TimesMoved & SheetTurn) {
  const i18n = useI18n();
  const asked = () => device.update(withTimesMovedAsked);

  const turnOn = async () => {
    const answer = await askFollowClosed(i18n);
    asked();
    if (answer !== 'granted') return toast(followClosedProblem(i18n, answer), LONG_TOAST_MS);
    if (settings.update((now) => (now.followClosed ? now : { ...now, followClosed: true })))
      toast(texts.done);
  };
  return (
    <Sheet open={open} onClose={() => leave()} onGone={onGone} title={texts.title}>
      <View testID="travel.timesMoved" style={styles.body}>
        <Text style={text.lead}>{texts.body}</Text>
        <Text style={text.lead}>{texts.closedBody}</Text>
        <Button caps label={texts.closed} onPress={() => leave(turnOn)} testID="travel.closed" />
        <Button
          caps
          outlined
          label={texts.later}
          testID="travel.later"
          onPress={() => {
            asked();
            leave();
          }}
        />
        <Text style={text.help}>{texts.fine}</Text>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 14, paddingBottom: 8 },
});
