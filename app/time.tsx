import { useLocalSearchParams } from 'expo-router';
import { TimeScreen } from '@/src/settings/TimeScreen';

export default function TimeRoute() {
  return <TimeScreen row={useLocalSearchParams<{ row: string }>().row} />;
}
