import { useEffect, useRef } from 'react';
import { noticeText } from '@/core/player/texts';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { quran } from './quran';

/** Shows the player's notices as toasts, on any screen. */
export function PlayerToasts() {
  const i18n = useI18n();
  const notice = quran.use(({ player }) => player.notice);
  const lastNotice = useRef(notice);
  useEffect(() => {
    if (!notice || notice === lastNotice.current) return;
    lastNotice.current = notice;
    toast(noticeText(notice, i18n));
  }, [notice, i18n]);
  return null;
}
