/** Both return false if the phone can't share: the caller then offers another way. */
export type Sharing = {
  text(text: string, title?: string): Promise<boolean>;
  file(address: string, file: { type: string; name: string; title?: string }): Promise<boolean>;
};
