import { router } from 'expo-router';
import { placeLabel } from '@/core/home/calculation';
import { type ChosenPlace, placeNote } from '@/core/places/chosen-place';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Redirect } from '@/src/ui/Redirect';
import { text } from '@/src/ui/text-styles';
import { FollowClosedSwitch } from './FollowClosedSwitch';
import { PlacePicker } from './PlacePicker';
import { savePlace } from './save-place';

/** Changes the place, after the first run. */
export function LocationScreen() {
  const i18n = useI18n();
  const label = useView((_, settings, i18n) => placeLabel(settings, i18n));
  const follows = settings.use(({ followLocation }) => followLocation);
  if (!settings.use(({ setupComplete }) => setupComplete)) return <Redirect href="/first-run" />;

  const chosen = (place: ChosenPlace) => {
    const note = placeNote(settings.read(), place, i18n);
    if (!savePlace(place)) return;
    if (note) toast(note);
    router.back();
  };
  return (
    <PlacePicker
      onChosen={chosen}
      header={
        <>
          <Text style={text.lead}>
            {i18n.t(follows ? 'location.following' : 'location.current', { label })}
          </Text>
          {follows && <FollowClosedSwitch />}
        </>
      }
    />
  );
}
