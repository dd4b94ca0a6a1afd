import { PlainPage } from '@/src/shell/PlainPage';

export default function CarRoute() {
  return <PlainPage title="car.title" />;
}
