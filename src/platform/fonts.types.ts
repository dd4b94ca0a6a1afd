import type { FontSource } from 'expo-font';

type Families = Record<string, FontSource>;

/** True once text can be drawn in the `first` families, or they have failed. The `later` ones may follow after that. */
export type UseFamilies = (first: Families, later: Families) => boolean;
