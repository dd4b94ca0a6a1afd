import type { FontSource } from 'expo-font';

type Families = Record<string, FontSource>;

/** True once the `first` families have loaded or failed. The `later` ones may load after that. */
export type UseFamilies = (first: Families, later: Families) => boolean;
