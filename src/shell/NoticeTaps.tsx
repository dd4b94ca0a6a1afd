import { useRootNavigationState } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { quietAt } from '@/core/document/records';
import { dismissesNotice, type NoticeRoute, noticeRoute } from '@/core/shell/notice-taps';
import { notices } from '@/src/platform/notices';
import { type NoticeResponse, PLAIN_TAP } from '@/src/platform/notices.types';
import { isSilenced } from '@/src/platform/phone-audio';
import { useOpenScreens } from '@/src/state/open-once';
import { device } from '@/src/state/records';
import { NOTICE_TAPS } from './areas';

/**
 * The last tap that was handled. The phone reports it again if the app's window was closed and reopened while its code
 * still runs.
 */
let lastTap = '';

/** Opens the screen that a tapped notice leads to. */
export function NoticeTaps() {
  useOpenScreens();
  const ready = useRootNavigationState()?.key !== undefined;

  const tapped = useEffectEvent(({ actionIdentifier, notification }: NoticeResponse) => {
    const { identifier: id, content } = notification.request;
    const tap = `${id}|${actionIdentifier}`;
    if (tap === lastTap) return;
    lastTap = tap;

    const action = actionIdentifier === PLAIN_TAP ? null : actionIdentifier;
    const notice = { id, data: content.data ?? {}, firedAt: notification.date, action };
    if (dismissesNotice(notice)) notices.dismiss(id).catch(() => {});
    const now = Date.now();
    const quietNow = isSilenced() || quietAt(device.read(), now);
    const route = noticeRoute(notice, { now, quietNow });
    if (route) follow(route);
  });
  useEffect(() => (ready ? notices.onResponse((response) => tapped(response)) : undefined), [ready]);
  return null;
}

const follow = (route: NoticeRoute) => (NOTICE_TAPS[route.to] as (route: NoticeRoute) => void)(route);
