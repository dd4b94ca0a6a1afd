import { requireOptionalNativeModule } from 'expo';

/** The app's own Android module. Older builds lack some functions. */
export type UpdateNative = Partial<{
  is24HourClock(): boolean;
  verifyP256(message: string, signature: string, publicKey: string): boolean;
  sha256(address: string): string;
  sha256Async(address: string): Promise<string>;
  signerMatches(address: string): boolean;
}>;

/** Null in a build without the module. */
export const updateNative = requireOptionalNativeModule<UpdateNative>('VelmoUpdate');
