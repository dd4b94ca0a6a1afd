import { useLocalSearchParams } from 'expo-router';
import type { ReaderParams } from '@/core/reader/params';
import { ReaderView } from './ReaderView';

export const SurahScreen = () => <ReaderView params={useLocalSearchParams<ReaderParams>()} />;
