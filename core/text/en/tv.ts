// Why a TV can't open Velmo by itself at prayer time.

export const tv = {
  'tv.wake.help.alarms.settings':
    'Until it is allowed, Velmo can’t open by itself at prayer time and the adhan plays only while Velmo is open. Allow it in the TV’s Settings, under Apps → Special app access → Alarms & reminders.',
  'tv.wake.help.open':
    'This TV can’t open Velmo by itself at prayer time. The adhan plays only while Velmo is on the screen, so leave it open.',
  'tv.wake.help.permission':
    'Until it is allowed, Velmo can’t open by itself at prayer time and the adhan plays only while Velmo is open. OK opens the TV’s setting; come back to Velmo afterwards.',
  'tv.wake.value.alarms': 'Allow “Alarms & reminders”',
  'tv.wake.value.open': 'Only while Velmo is open',
  'tv.wake.value.overlay': 'Allow “Display over other apps”',
} as const;
