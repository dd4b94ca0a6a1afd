export const exactAlarmsAllowed = async () => true;

export async function openExactAlarmSettings() {}
