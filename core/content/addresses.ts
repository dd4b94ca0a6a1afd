// The servers that the app talks to. A build can name its own.

/** Origin of the pack server: sound, texts, pictures and releases. */
export const PACK_SERVER = process.env.EXPO_PUBLIC_PACK_SERVER ?? 'https://packs.velmo.example';
