import { AFTER_IFTAR_ACTIONS, AFTER_IFTAR_CATEGORY } from '@/core/companion/after-iftar';
import { useSync } from '@/src/notices/use-sync';
import { notices } from '@/src/platform/notices';
import { useI18n } from '@/src/ui/i18n';

const BUTTON_TEXT = { 'fast.ok': 'fast.notice.ok', 'fast.later': 'fast.notice.later' } as const;

/** Gives the notice after iftar its buttons, in the language of the app. */
export function FastNoticeButtons() {
  const i18n = useI18n();
  useSync('fast-category', '', i18n, () =>
    notices.setCategory(
      AFTER_IFTAR_CATEGORY,
      AFTER_IFTAR_ACTIONS.map((action) => ({ ...action, label: i18n.t(BUTTON_TEXT[action.id]) })),
    ),
  );
  return null;
}
