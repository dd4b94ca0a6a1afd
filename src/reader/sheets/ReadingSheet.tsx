import { withQuran } from '@/core/document/document';
import type { ReadMode } from '@/core/document/terms';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { TextBody } from './TextBody';

/** How the Quran is read, among the settings. */
export function ReadingSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useI18n();
  return (
    <Sheet open={open} onClose={onClose} title={t('reader.aa.title')}>
      <Body />
    </Sheet>
  );
}

function Body() {
  const mode = settings.use(({ quran }) => quran.readMode);
  const setMode = (readMode: ReadMode) =>
    settings.update((all) => (all.quran.readMode === readMode ? all : withQuran(all, { readMode })));
  return <TextBody mode={mode} onMode={setMode} />;
}
