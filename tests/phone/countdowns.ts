/** The notices with a running clock. */
export function makeCountdowns() {
  /** The ids of the planned ones. */
  const countdowns = new Set<string>();
  const turbo = () => ({
    NotifeeApiModule: {
      getConstants: () => ({ ANDROID_API_LEVEL: 34 }),
      getNotificationSettings: async () => ({ authorizationStatus: 1, android: { alarm: 1 } }),
      createChannel: async () => {},
      getTriggerNotificationIds: async () => [...countdowns],
      getDisplayedNotifications: async () => [],
      createTriggerNotification: async ({ id }: { id: string }) => void countdowns.add(id),
      cancelNotification: async (id: string) => void countdowns.delete(id),
    },
  });
  return { turbo, controls: { countdowns } };
}
