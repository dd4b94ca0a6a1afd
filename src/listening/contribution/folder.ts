import type { FilePath } from '@/src/platform/files.types';

// Where the recordings lie on the phone.

export const RECORDINGS = 'documents/contributions';
export const recordingFile = (id: string, name: string): FilePath => `${RECORDINGS}/${id}/${name}`;
