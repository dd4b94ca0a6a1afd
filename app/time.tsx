import { useLocalSearchParams } from 'expo-router';
import { Time } from '@/src/settings/Time';

export default function TimeRoute() {
  return <Time row={useLocalSearchParams<{ row: string }>().row} />;
}
