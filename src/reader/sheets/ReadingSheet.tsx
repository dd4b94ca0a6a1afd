import type { ReadMode } from '@/core/document/terms';
import { withReadMode } from '@/core/reader/mode-choice';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { TextBody } from './TextBody';

/** The options for reading the Quran, opened from the settings. */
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
  const setMode = (mode: ReadMode) => settings.update((all) => withReadMode(all, mode));
  return <TextBody mode={mode} onMode={setMode} />;
}
