import { useLocalSearchParams } from 'expo-router';
import { Choose } from '@/src/settings/Choose';

export default function ChooseRoute() {
  return <Choose row={useLocalSearchParams<{ row: string }>().row} />;
}
