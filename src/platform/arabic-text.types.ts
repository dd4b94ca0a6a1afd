import type { ComponentType } from 'react';
import type { NativeSyntheticEvent, ViewProps } from 'react-native';
import type { FlowSpec } from '@/core/reader/flow-spec';

export type FlowMeasure = {
  height: number;
  lines: number;
  /** The line number of each word, from 0. */
  wordLines?: number[];
  /** Id, left, top, width and height of each pressable sign. */
  signRects?: number[];
};

/** Lays out and draws an ayah in one native view. */
export type ArabicText = {
  measure: (spec: FlowSpec) => FlowMeasure;
  View: ComponentType<
    ViewProps & {
      spec: FlowSpec;
      /** Start, end and colour of the highlighted word, or empty. */
      lit: number[];
      onDrawn: (event: NativeSyntheticEvent<{ width: number; height: number }>) => void;
    }
  >;
};
