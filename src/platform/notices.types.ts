type NoticePermission = { granted: boolean; canAskAgain: boolean };

/** The sound and look of a kind of notice. The user can change them in the phone's settings. */
export type NoticeChannel = {
  id: string;
  name: string;
  importance: 'max' | 'high' | 'low';
  /** A sound file inside the app, or null for silence. */
  sound: string | null;
  /** Alternating pauses and vibrations in ms, beginning with a pause. Null for none. */
  vibration: number[] | null;
};

export type Notice = {
  id: string;
  title: string;
  body: string;
  channel: string;
  sound: string | null;
  /** Repeat the channel's value: a notice without sound and vibration is silent, whatever its channel says. */
  vibration: number[] | null;
  data: Record<string, unknown>;
  /** The set of buttons under the notice. */
  category?: string;
  /** When to show it, in ms. Without it the notice shows at once. For a dropped one: when the phone brought it. */
  at?: number;
};

/** A tap on a notice. */
export type NoticeResponse = {
  actionIdentifier: string;
  notification: {
    /** When the notice appeared, in ms. */
    date: number;
    request: { identifier: string; content: { data?: Record<string, unknown> | null } };
  };
};

/** The action of a tap on the notice itself, not on one of its buttons. */
export const PLAIN_TAP = 'expo.modules.notifications.actions.DEFAULT';

export type Notices = {
  permission(): Promise<NoticePermission>;
  askPermission(): Promise<NoticePermission>;

  setChannel(channel: NoticeChannel): Promise<void>;
  deleteChannel(id: string): Promise<void>;
  setCategory(
    id: string,
    buttons: readonly { id: string; label: string; opensApp: boolean }[],
  ): Promise<void>;

  /** Plans or shows the notice. Replaces one with the same id. */
  schedule(notice: Notice): Promise<void>;
  /** Cancels a planned notice. */
  cancel(id: string): Promise<void>;
  /** Removes a visible notice. */
  dismiss(id: string): Promise<void>;
  /** When each planned notice is due, in ms, by its id. */
  pending(): Promise<Map<string, number>>;
  /** Ids of the visible notices, of the last one that was tapped, and of those that the app has removed. */
  shown(): Promise<string[]>;

  /**
   * Decides whether notices that appear while the app is open play their sound. They always show, except one that the
   * phone drops because the app was too busy to answer for it.
   */
  whileOpen(heard: (data: Record<string, unknown>) => boolean, dropped: (notice: Notice) => void): void;
  /** Notifies each tap, beginning with the one that opened the app. Returns a function that stops this. */
  onResponse(notify: (response: NoticeResponse) => void): () => void;
};
