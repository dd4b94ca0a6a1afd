/** Both answer whether the phone took it; false leaves it to the caller to offer another way. */
export type Sharing = {
  text(text: string, title?: string): Promise<boolean>;
  file(address: string, file: { type: string; name: string; title?: string }): Promise<boolean>;
};
