import { useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { UseScreenAnnouncement } from './screen-announcement.types';

/** Announces the title when the screen appears, but not when the title changes later. */
export const useScreenAnnouncement: UseScreenAnnouncement = (_, inFront, title) => {
  const told = useRef(false);
  useEffect(() => {
    if (inFront && title && !told.current) AccessibilityInfo.announceForAccessibility(title);
    told.current = inFront && (told.current || Boolean(title));
  }, [inFront, title]);
};
