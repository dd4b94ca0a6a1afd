import { useLocalSearchParams } from 'expo-router';
import type { ReaderParams } from '@/core/reader/params';
import { ReaderView } from './ReaderView';

export function SurahScreen() {
  const params = useLocalSearchParams<ReaderParams>();
  return <ReaderView key={params.mode} params={params} />; // a reader takes its mode only when it opens
}
