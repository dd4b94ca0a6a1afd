import { Cinzel_500Medium } from '@expo-google-fonts/cinzel/500Medium';
import { CormorantGaramond_600SemiBold } from '@expo-google-fonts/cormorant-garamond/600SemiBold';
import { EBGaramond_500Medium } from '@expo-google-fonts/eb-garamond/500Medium';
import { EBGaramond_600SemiBold } from '@expo-google-fonts/eb-garamond/600SemiBold';
import { Jost_400Regular } from '@expo-google-fonts/jost/400Regular';
import { ScheherazadeNew_600SemiBold } from '@expo-google-fonts/scheherazade-new/600SemiBold';

// Under the keys by which the theme names them.

/** What the first screen is drawn with. */
export const FIRST_FONTS = {
  Cinzel_500Medium,
  CormorantGaramond_600SemiBold,
  EBGaramond_500Medium,
  EBGaramond_600SemiBold,
  Jost_400Regular,
};

export const LATER_FONTS = { ScheherazadeNew_600SemiBold };
