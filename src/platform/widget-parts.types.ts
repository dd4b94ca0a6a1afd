import type { ReactNode } from 'react';
import type { FlexWidgetStyle, TextWidgetStyle } from 'react-native-android-widget';

/** The only components that Android can draw in a widget. Only `Box` is pressable. */
export type WidgetParts = {
  Box: (props: {
    style?: FlexWidgetStyle;
    /** 'OPEN_URI' with a `uri`, or a name of our own, which the widget's task handles. */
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
