import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { SEND_SECTIONS, type SendSection, sendSectionHeld, withSections } from '@/core/tv/patches';
import { sendResultText } from '@/core/tv/texts';
import { timeToAct } from '@/src/platform/time-to-act';
import { settings } from '@/src/state/settings';
import { tvs } from '@/src/state/tvs';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { RowsPage } from '@/src/ui/RowsPage';
import { LeadText, RowGroup, SwitchRow } from '@/src/ui/rows';
import { TvNotFound } from './TvNotFound';
import { useTv } from './use-tv';

const CLOSE_DELAY_MS = 1200;

/** Copies parts of this phone's settings to a TV. */
export function SendScreen() {
  const { tv } = useLocalSearchParams<{ tv: string }>();
  const i18n = useI18n();
  const { t } = i18n;
  const view = useTv(tv);
  const [chosen, setChosen] = useState<readonly SendSection[]>(['prayer', 'masjid']);
  const [message, setMessage] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [isSent, setIsSent] = useState(false);
  useEffect(() => {
    if (!isSent) return;
    const timer = setTimeout(() => router.canGoBack() && router.back(), timeToAct(CLOSE_DELAY_MS));
    return () => clearTimeout(timer);
  }, [isSent]);
  const isSetUp = settings.use(({ setupComplete }) => setupComplete);
  const heldBack = settings.use((all) => SEND_SECTIONS.map((section) => sendSectionHeld(all, section)));
  if (!view) return <TvNotFound />;

  const sections = chosen.filter((section) => !heldBack[SEND_SECTIONS.indexOf(section)]);
  const toggle = (section: SendSection) =>
    setChosen(chosen.includes(section) ? chosen.filter((each) => each !== section) : [...chosen, section]);
  const send = async () => {
    setIsSending(true);
    const result = await tvs.patch(
      tv,
      (now) => withSections(now, settings.read(), sections),
      t('tvs.what.send'),
    );
    setIsSending(false);
    setMessage(sendResultText(result, i18n, true));
    setIsSent(result.ok);
  };
  return (
    <RowsPage title={t('tvs.send.title')} testID="send">
      <LeadText>{t('tvs.send.help')}</LeadText>
      <RowGroup>
        {SEND_SECTIONS.map((section, at) => (
          <SwitchRow
            key={section}
            testID={`send.${section}`}
            title={t(`tvs.send.${section}`)}
            sub={t(
              heldBack[at] ??
                (section === 'masjid' ? 'tvs.send.masjid.help.named' : `tvs.send.${section}.help`),
            )}
            on={chosen.includes(section)}
            onToggle={() => toggle(section)}
          />
        ))}
      </RowGroup>
      {!isSetUp && <LeadText>{t('tvs.send.notSetUp')}</LeadText>}
      {!view.state && <LeadText>{t('tvs.status.never')}</LeadText>}
      <Button
        testID="send.go"
        label={t('tvs.send.go')}
        busy={isSending}
        disabled={!isSetUp || !view.state || sections.length === 0}
        onPress={send}
        style={{ marginTop: 24 }}
      />
      {message !== '' && <LeadText live>{message}</LeadText>}
    </RowsPage>
  );
}
