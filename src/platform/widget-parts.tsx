import { FlexWidget, SvgWidget, TextWidget } from 'react-native-android-widget';
import type { WidgetParts } from './widget-parts.types';

export const { Box, Words, Drawing } = {
  Box: FlexWidget,
  Words: TextWidget,
  Drawing: SvgWidget,
} satisfies WidgetParts;
