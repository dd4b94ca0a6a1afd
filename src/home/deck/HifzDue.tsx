import { router } from 'expo-router';
import type { RevisionKind } from '@/core/hifz/document';
import { portionText } from '@/core/hifz/route';
import type { Portion } from '@/core/quran/units';
import { useListeningCheck } from '@/src/hifz/aid';
import { showHifzSide } from '@/src/hifz/hifz';
import { openPlace } from '@/src/state/openers';
import { useI18n } from '@/src/ui/i18n';
import { HifzRow } from './HifzRow';

/** The revision that is due today. */
export function HifzDue({ due }: { due: Portion & { kind: RevisionKind } }) {
  const i18n = useI18n();
  const { t } = i18n;
  const range = portionText(due, i18n);
  const canListen = useListeningCheck() !== undefined;
  return (
    <HifzRow
      title={t('hifz.home.due', { range })}
      detail={t(canListen ? 'hifz.home.detail' : 'hifzR2.recite.name')}
      canListen={canListen}
      reciteLabel={t('home.deck.hifz.recite', { range })}
      onPress={() => {
        showHifzSide();
        openPlace('/quran');
      }}
      onRecite={() => router.push({ pathname: '/hifz/lesson', params: { kind: due.kind } })}
    />
  );
}
