import { deviceZoneChanged } from './prayer/civil-date';

// Test files share a process. Whatever zone the last one left its phone in, each begins in the same.
process.env.TZ = 'UTC';
deviceZoneChanged();
