import { useFastsCard, useShawwalCard } from './CountCards';
import { useEidCard } from './EidCard';
import { useInvitationCard } from './InvitationCard';
import { useIftarCard, useNightCard } from './RamadanCards';
import { useTasbihCard } from './TasbihCard';

/** What the companion may put on the home's deck. */
export const COMPANION_CARDS = [
  { id: 'eid', useCard: useEidCard },
  { id: 'iftarLine', useCard: useIftarCard },
  { id: 'night', useCard: useNightCard },
  { id: 'invitation', useCard: useInvitationCard },
  { id: 'tasbih', useCard: useTasbihCard },
  { id: 'shawwal', useCard: useShawwalCard },
  { id: 'fasts', useCard: useFastsCard },
] as const;
