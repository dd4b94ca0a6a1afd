import { Redirect, router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { placeLabel } from '@/core/home/calculation';
import { type ChosenPlace, placeNote, withChosenPlace } from '@/core/places/chosen';
import { FollowClosedSwitch } from '@/src/places/FollowClosedSwitch';
import { PlacePicker } from '@/src/places/PlacePicker';
import { Text } from '@/src/platform/text';
import { useApp } from '@/src/state/AppProvider';
import { toast } from '@/src/state/toast';
import { color, font } from '@/src/ui/theme';

/** Where someone who has settled in changes their place. */
export function LocationScreen() {
  const { settings, update, i18n } = useApp();
  if (!settings.setupComplete) return <Redirect href="/first-run" />;

  const chosen = (place: ChosenPlace) => {
    const note = placeNote(settings, place, i18n);
    if (!update((now) => withChosenPlace(now, place))) return;
    if (note) toast(note);
    router.back();
  };
  const label = placeLabel(settings, i18n);
  return (
    <PlacePicker
      onChosen={chosen}
      header={
        <>
          <Text style={styles.current}>
            {i18n.t(settings.followLocation ? 'location.following' : 'location.current', { label })}
          </Text>
          {settings.followLocation && <FollowClosedSwitch />}
        </>
      }
    />
  );
}

const styles = StyleSheet.create({
  current: { fontFamily: font.text, fontSize: 18, lineHeight: 25, color: color.cream2 },
});
