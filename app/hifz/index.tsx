import { Redirect } from 'expo-router';

export default function HifzRoute() {
  return <Redirect href="/quran" />;
}
