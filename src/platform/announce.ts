import { AccessibilityInfo } from 'react-native';
import type { Announce } from './announce.types';

export const announce = ((words) => AccessibilityInfo.announceForAccessibility(words)) satisfies Announce;
