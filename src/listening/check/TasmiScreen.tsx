/*
 * Turns the route's parameters into a portion, runs the check for it and frames it with a
 * background and a top bar. TasmiFlow draws the steps themselves and reports through onDark when
 * the frame must disappear. During a check the back button ends the check instead of leaving the
 * screen.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { parseDrill } from '@/core/hifz/drill';
import {
  dayLine,
  type HifzParams,
  nextPart,
  parseDay,
  parseUnit,
  partLine,
  portionText,
} from '@/core/hifz/route';
import type { Portion } from '@/core/quran/units';
import { TopBar } from '@/src/hifz/lesson/frame';
import { Scene } from '@/src/stage/Scene';
import { goBackOrHome } from '@/src/state/openers';
import { useI18n } from '@/src/ui/i18n';
import { TasmiFlow } from './TasmiFlow';
import { useCheck } from './use-check';

type Params = HifzParams & { find?: string };

/** Checks a portion from memory, or finds the portion by listening. */
export function TasmiScreen() {
  const params = useLocalSearchParams<Params>();
  const { surah, from, to } = parseDrill(params, true);
  const portion = { surah, from, to };
  // A different portion gives a different key, so Tasmi mounts anew and no state of the earlier
  // check carries over.
  return <Tasmi key={JSON.stringify(portion)} portion={portion} params={params} />;
}

function Tasmi({ portion, params }: { portion: Portion; params: Params }) {
  const i18n = useI18n();
  const { t } = i18n;
  const flow = useCheck(portion);
  const [dark, setDark] = useState(false);
  const { phase, range } = flow;
  const finding = params.find === '1';

  const following = nextPart(params, 'tasmi', i18n);
  const next = following && {
    label: following.label,
    // Replacing keeps the finished check from lying under the next part when the user goes back.
    onPress: () => router.replace(following.href),
  };
  const today = dayLine(parseDay(params), i18n);
  // The || also catches an empty part line, which then gives way to the general title.
  const now = phase === 'report' ? t('hifz.report') : partLine(parseUnit(params), i18n) || t('hifz.tasmi');
  // The same condition by which TasmiFlow shows FindPlace, so the title doesn't name a portion
  // before the place is found.
  const unknown = finding && !flow.placeFound;
  return (
    <View style={styles.screen} testID="tasmi">
      {!dark && <Scene dim />}
      {!dark && (
        <TopBar
          title={unknown ? t('hifz.find') : portionText(range, i18n)}
          subtitle={today ? `${today} · ${now}` : now}
          back={t('hifz.title')}
          onBack={flow.running ? flow.runner.finish : goBackOrHome}
        />
      )}
      <TasmiFlow flow={flow} finding={finding} next={next} onDone={goBackOrHome} onDark={setDark} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
