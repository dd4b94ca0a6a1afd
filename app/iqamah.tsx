import { useLocalSearchParams } from 'expo-router';
import { Choose } from '@/src/settings/Choose';

export default function IqamahRoute() {
  return <Choose row={`iqamah-${useLocalSearchParams<{ prayer: string }>().prayer}`} />;
}
