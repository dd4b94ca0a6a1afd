import type { ReactNode } from 'react';
import type { FlexWidgetStyle, TextWidgetStyle } from 'react-native-android-widget';

/** Android draws a widget as a picture out of these parts alone. Only one of them may be pressed. */
export type WidgetParts = {
  Box: (props: {
    style?: FlexWidgetStyle;
    /** 'OPEN_URI' with an `uri`, or a name of our own: the widget's task then hears of it. */
    clickAction?: string;
    clickActionData?: Record<string, unknown>;
    accessibilityLabel?: string;
    children?: ReactNode;
  }) => ReactNode;
  Words: (props: {
    text: string;
    style: TextWidgetStyle;
    maxLines?: number;
    truncate?: 'END';
    allowFontScaling?: boolean;
  }) => ReactNode;
  Drawing: (props: { svg: string; style: { width: number; height: number } }) => ReactNode;
};
