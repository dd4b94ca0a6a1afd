import { router } from 'expo-router';
import { tvCan } from '@/core/tv/messages';
import { homeActionsOffered, type TvTone, type TvView } from '@/core/tv/status';
import { showDialog } from '@/src/platform/dialog';
import { tvs } from '@/src/state/tvs';
import { useI18n } from '@/src/ui/i18n';
import { NavRow, RowGroup } from '@/src/ui/rows';
import { canWake, launchVelmo, velmoInFront, wakeTv } from './app-on-tv';
import type { ShowMessage } from './use-status-message';

const OPENING_MS = 20_000;
const WAKING_MS = 26_000;
const NO_ANSWER_MS = 10_000;

type Props = { view: TvView; tone: TvTone; testAdhan: () => void; showMessage: ShowMessage };

/** Opens Velmo on a TV, turns the TV on, tests its adhan, and unpairs it. */
export function TvDeviceRows({ view, tone, testAdhan, showMessage }: Props) {
  const { t } = useI18n();
  const { pairing, state } = view;
  const { tv } = pairing;
  const openVelmo = async () => {
    showMessage(t('tvs.open.opening'), OPENING_MS);
    const inFront = await velmoInFront(pairing);
    if (inFront) return showMessage(t('tvs.onVelmo'));
    if (inFront === false) {
      showMessage('');
      const answer = await showDialog({
        title: t('tvs.open'),
        message: t('tvs.open.confirm'),
        buttons: [
          { answer: 'no', label: t('tvs.open.cancel'), role: 'cancel' },
          { answer: 'yes', label: t('tvs.open.yes') },
        ],
      });
      if (answer !== 'yes') return;
      showMessage(t('tvs.open.opening'), OPENING_MS);
    }
    showMessage(t((await launchVelmo(pairing)) ? 'tvs.onVelmo' : 'tvs.open.failed'));
  };
  const wake = async () => {
    showMessage(t('tvs.wake.asked'), WAKING_MS);
    if (!(await wakeTv(pairing))) return showMessage(t('tvs.wake.cannot'));
    if (await tvs.answersAtHome(tv)) showMessage(t('tvs.wake.on'));
    else showMessage(t('tvs.wake.noAnswer'), NO_ANSWER_MS);
  };
  const unpair = async () => {
    const answer = await showDialog({
      title: t('tvs.unpair'),
      message: t('tvs.unpair.help'),
      buttons: [
        { answer: 'no', label: t('tvs.open.cancel'), role: 'cancel' },
        { answer: 'yes', label: t('tvs.unpair'), role: 'destructive' },
      ],
    });
    if (answer !== 'yes') return;
    if (router.canGoBack()) router.back();
    else router.replace('/tvs');
    await tvs.remove(tv);
  };

  return (
    <RowGroup title={t('tvs.group.tv')}>
      {pairing.ip !== '' && homeActionsOffered(tone) && (
        <NavRow command title={t('tvs.open')} sub={t('tvs.open.help')} onPress={openVelmo} />
      )}
      {canWake && pairing.mac !== '' && homeActionsOffered(tone) && (
        <NavRow command title={t('tvs.wake')} sub={t('tvs.wake.help.home')} onPress={wake} testID="tv.wake" />
      )}
      {tvCan(state, 'adhan-test') && (
        <NavRow command title={t('tvs.test')} sub={t('tvs.test.help')} onPress={testAdhan} testID="tv.test" />
      )}
      <NavRow
        command
        destructive
        title={t('tvs.unpair')}
        sub={t('tvs.unpair.help')}
        onPress={unpair}
        testID="tv.unpair"
      />
    </RowGroup>
  );
}
