type NoticePermission = { granted: boolean; canAskAgain: boolean };

/** How a kind of notice sounds and looks; the user can change it in the phone's settings. */
export type NoticeChannel = {
  id: string;
  name: string;
  importance: 'max' | 'high' | 'low';
  /** A sound file that travels with the app, or null for silence. */
  sound: string | null;
  /** Pauses and buzzes in ms, by turns, beginning with a pause; null for none. */
  vibration: number[] | null;
};

export type Notice = {
  id: string;
  title: string;
  body: string;
  channel: string;
  sound: string | null;
  /** As its channel's: a notice with neither sound nor vibration is silenced whole, whatever its channel says. */
  vibration: number[] | null;
  data: Record<string, unknown>;
  /** Names the buttons under the notice. */
  category?: string;
  /** The instant in ms; without one it shows at once. */
  at?: number;
};

/** What the phone tells of a tapped notice. */
export type NoticeResponse = {
  actionIdentifier: string;
  notification: {
    /** When it was shown, in ms. */
    date: number;
    request: { identifier: string; content: { data?: Record<string, unknown> | null } };
  };
};

/** The action of a tap on the notice itself, rather than on one of its buttons. */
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

  /** Shows the notice at its time; one with the same id is replaced. */
  schedule(notice: Notice): Promise<void>;
  /** Takes back a notice that has not been shown yet. */
  cancel(id: string): Promise<void>;
  /** Takes a shown notice away. */
  dismiss(id: string): Promise<void>;
  /** The ids of all notices that are still to come. */
  pending(): Promise<string[]>;
  /** The ids of those that were shown and not put away since, and of the last one that was tapped. */
  shown(): Promise<string[]>;

  /** Decides for notices that come while the app is open whether they are heard. They always show. */
  whileOpen(heard: (data: Record<string, unknown>) => boolean): void;
  /** Tells each tap until the returned function is called, first the one that has opened the app. */
  onResponse(notify: (response: NoticeResponse) => void): () => void;
};
