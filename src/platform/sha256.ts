import { CryptoDigestAlgorithm, digest } from 'expo-crypto';
import type { Sha256 } from './sha256.types';

export const sha256 = ((bytes) => digest(CryptoDigestAlgorithm.SHA256, bytes)) satisfies Sha256;
