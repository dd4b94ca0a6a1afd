import { requireOptionalNativeModule } from 'expo';

/** What the app's own Android module answers; an older build may lack single operations. */
export type UpdateNative = Partial<{
  is24HourClock(): boolean;
  verifyP256(message: string, signature: string, publicKey: string): boolean;
  sha256(address: string): string;
  sha256Async(address: string): Promise<string>;
  signerMatches(address: string): boolean;
}>;

/** Null in a build without the module. */
export const updateNative = requireOptionalNativeModule<UpdateNative>('VelmoUpdate');
