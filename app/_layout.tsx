import { Stack } from 'expo-router';
import { DialogHost } from '@/src/platform/dialog';
import { settlePointer } from '@/src/platform/pointer';

settlePointer();

export default function RootLayout() {
  return (
    <>
      <Stack />
      <DialogHost />
    </>
  );
}
