import { router, Stack, useLocalSearchParams, useNavigation } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { sendResultText } from '@/core/tv/texts';
import { SurahPicker } from '@/src/quran/SurahPicker';
import { toast } from '@/src/state/toast';
import { tvs } from '@/src/state/tvs';
import { useI18n } from '@/src/ui/i18n';
import { GUTTER, page } from '@/src/ui/page';
import { LeadText } from '@/src/ui/rows';
import { TvNotFound } from './TvNotFound';
import { useTv } from './use-tv';

const SENT_MS = 6000;

/** Opens a surah on a TV. */
export function TvSurah() {
  const { tv } = useLocalSearchParams<{ tv: string }>();
  const i18n = useI18n();
  const view = useTv(tv);
  const navigation = useNavigation();
  const [failed, setFailed] = useState('');
  const open = async (surah: number, ayah = 1) => {
    const result = await tvs.send(tv, { type: 'quran', action: 'open', surah, ayah });
    if (!result.ok) return setFailed(sendResultText(result, i18n));
    if (result.via === 'mailbox') toast(sendResultText(result, i18n), SENT_MS); // the TV's page shows it only later
    // The user may have left before the TV answered.
    if (navigation.isFocused() && router.canGoBack()) router.back();
  };
  if (!view) return <TvNotFound />;
  return (
    <View style={[page, { flex: 1, paddingTop: 14 }]}>
      <Stack.Screen options={{ title: i18n.t('tvs.quran.choose') }} />
      {failed !== '' && (
        <View style={{ paddingHorizontal: GUTTER, paddingBottom: 14 }}>
          <LeadText live>{failed}</LeadText>
        </View>
      )}
      <SurahPicker onPick={open} current={view.state?.quran?.surah} />
    </View>
  );
}
