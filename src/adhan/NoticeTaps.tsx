import { useRootNavigationState, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { quietAt } from '@/core/document/records';
import { withActiveReading } from '@/core/document/updaters';
import { dismissesNotice, type NoticeRoute, noticeRoute } from '@/core/shell/taps';
import { notices } from '@/src/platform/notices';
import { type NoticeResponse, PLAIN_TAP } from '@/src/platform/notices.types';
import { useApp } from '@/src/state/AppProvider';
import { openPlace } from '@/src/state/openers';
import { usePerson } from '@/src/state/PersonProvider';

/** Leads from a tapped notice to its screen. */
export function NoticeTaps() {
  const { update } = useApp();
  const { device } = usePerson();
  const router = useRouter();
  const ready = useRootNavigationState()?.key !== undefined;
  const lastTap = useRef('');

  function follow(route: NoticeRoute) {
    switch (route.to) {
      case 'home':
        return openPlace('/');
      case 'adhan':
        return router.push({
          pathname: '/adhan',
          params: { prayer: route.prayer, at: route.at, id: route.id },
        });
      case 'fastLater':
        return router.push({ pathname: '/fast-later', params: { day: route.day } });
      case 'plan':
        update((settings) => withActiveReading(settings, route.reading));
        return openPlace('/quran');
    }
  }

  const tapped = useEffectEvent(({ actionIdentifier, notification }: NoticeResponse) => {
    const { identifier: id, content } = notification.request;
    const tap = `${id}|${actionIdentifier}`;
    if (tap === lastTap.current) return; // the tap that opens the app may be told twice
    lastTap.current = tap;

    const action = actionIdentifier === PLAIN_TAP ? null : actionIdentifier;
    const notice = { id, data: content.data ?? {}, firedAt: notification.date, action };
    if (dismissesNotice(notice)) notices.dismiss(id).catch(() => {});
    const now = Date.now();
    const route = noticeRoute(notice, { now, quietNow: quietAt(device, now) });
    if (route) follow(route);
  });
  useEffect(() => (ready ? notices.onResponse((response) => tapped(response)) : undefined), [ready]);
  return null;
}
