import { migrateSettings } from '@/core/document/migrate';
import { fullSettings } from '@/core/document/sample';
import { figure, median } from './figure';

const LOADS = 25;

const stored = JSON.stringify(fullSettings());
const times = Array.from({ length: LOADS }, () => {
  const start = performance.now();
  migrateSettings(JSON.parse(stored));
  return performance.now() - start;
});
figure('reading full settings', median(times), 'ms', 20);
figure('the first time', times[0], 'ms');
