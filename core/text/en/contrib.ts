import { SUPPORT_EMAIL } from '@/core/text/addresses';

// Recording recitations to improve the listening model.

export const contrib = {
  'contrib.about.arabic': 'Arabic is my first language',
  'contrib.about.title': 'About the recording (optional)',
  'contrib.about.voice': 'Voice',
  'contrib.about.voice.man': 'Man',
  'contrib.about.voice.woman': 'Woman',
  'contrib.about.years': 'Memorising for',
  'contrib.about.years.1-3': '1 to 3 years',
  'contrib.about.years.10+': '10 years or more',
  'contrib.about.years.3-10': '3 to 10 years',
  'contrib.about.years.<1': 'under a year',
  'contrib.arm': 'Record my next session',
  'contrib.consent.accepted': 'You accepted the consent text on {date}.',
  'contrib.consent.adult': 'I am 18 or older',
  'contrib.consent.agree': 'I agree and continue',
  'contrib.consent.own': 'The voice recorded will be my own',
  'contrib.consent.readAgain': 'Read it again',
  'contrib.consent.title': 'Recording your recitation for Velmo’s listener',
  'contrib.consent.version': 'Consent text {version}',
  'contrib.delete': 'Delete recording',
  'contrib.deleted': 'Deleted from this phone',
  'contrib.disarm': 'Don’t record after all',
  'contrib.footer': 'Nothing is recorded unless you ask. A recording stays on this phone until you send it.',
  'contrib.invite.bad': 'That is not an invite code. Check it was pasted whole.',
  'contrib.invite.badSignature': 'This code was not issued by Velmo.',
  'contrib.invite.expired': 'This invite has expired. Ask for a new one.',
  'contrib.invite.field': 'Invite code',
  'contrib.invite.forget': 'Forget this invite',
  'contrib.invite.help':
    'Recording a recitation for Velmo is by invitation, so that we know whose voice we keep and why. If Velmo’s developer sent you a code, paste it here.',
  'contrib.invite.ok': 'Invited · contributor {id} · until {date}',
  'contrib.invite.title': 'By invitation',
  'contrib.invite.use': 'Use this code',
  'contrib.item': '{range} · {date} · {seconds}',
  'contrib.list': 'Your recordings',
  'contrib.miss': 'Mark a miss',
  'contrib.miss.help':
    'Tap the moment the listener missed something you did, or flagged something you didn’t. The time is kept with the recording.',
  'contrib.miss.marked': 'Marked · {time}',
  'contrib.none': 'No recordings yet.',
  'contrib.receipt': 'Receipt {receipt}',
  'contrib.row.help':
    'Invited huffaz can record a recitation for Velmo’s listener. Nothing is recorded unless you ask.',
  'contrib.saved': '{seconds} of audio · receipt {id} · still on this phone',
  'contrib.send': 'Send to Velmo',
  'contrib.send.anyway': 'Send on mobile data',
  'contrib.send.help':
    'Sealed on this phone so only Velmo’s own machine can open it, then sent over Wi-Fi (about {size}).',
  'contrib.send.noWifi': 'Not on Wi-Fi. Send anyway?',
  'contrib.send.sealing': 'Sealing…',
  'contrib.send.sending': 'Sending… {percent}%',
  'contrib.send.sent': 'Sent · receipt {receipt}',
  'contrib.send.wait': 'Wait for Wi-Fi',
  'contrib.state.onPhone': 'On this phone',
  'contrib.state.sent': 'Sent {date}',
  'contrib.title': 'Help the listener hear you',
  'contrib.about.mic': 'Microphone',
  'contrib.about.mic.built-in': 'The phone’s own',
  'contrib.about.mic.earbuds': 'Earbuds',
  'contrib.about.mic.external': 'External',
  'contrib.about.room': 'Room',
  'contrib.about.room.quiet': 'Quiet',
  'contrib.about.room.echoing': 'Echoing',
  'contrib.about.room.outdoors': 'Outdoors',
  'contrib.saved.title': 'This recitation was recorded',
  'contrib.consent.text': `Velmo listens to people who recite the Quran from memory, and helps them where they are stuck. It learns this from real recitations, and yours can help it hear others better.

What a recording holds
Your voice, from Start to Stop of one recitation check. What the listener noted and showed meanwhile, and the moments that you marked with “Mark a miss”. The portion, the versions of the app and its model, your phone’s model and system, the kind of microphone, and what you choose to tell about yourself.
Nothing else is recorded, and the screen says RECORDING the whole time.

What it is used for
To teach and to test Velmo’s listener. It is never sold, never published, and never used to imitate your voice or to find out who you are.

How it is kept
A recording stays on your phone until you send it. It is sealed there, so that only Velmo’s own machine can open it. Velmo keeps it while it is needed to teach and test the listener, and no longer than until you withdraw it.

What you can do
You need not send anything. You can play, delete or withdraw each recording in the app at any time, or write to ${SUPPORT_EMAIL} with its receipt.

Who may take part
Adults who were invited, with their own voice.

By pressing “I agree and continue” you confirm that you are 18 or older, that the voice will be your own, that you have read this text, and that you agree to it.`,
  'contribR2.armed':
    'Your next tasmi’ will be recorded. Velmo asks again as it starts, and its screen says RECORDING the whole time.',
  'contribR2.ask.body':
    'Only if the voice is your own and you are 18 or older. The screen says RECORDING until you stop.',
  'contribR2.ask.record': 'Record this session',
  'contribR2.ask.skip': 'Not this session',
  'contribR2.ask.takeBack': 'Take back the request',
  'contribR2.ask.title': 'Record this session for Velmo?',
  'contribR2.cancel': 'Cancel',
  'contribR2.delete.body': 'It was never sent. It is removed from this phone, and cannot be brought back.',
  'contribR2.delete.title': 'Delete this recording?',
  'contribR2.forget': 'Forget',
  'contribR2.forget.body':
    'Your recordings stay on this phone, and can still be played, deleted or withdrawn here. To record again you will need the code.',
  'contribR2.forget.title': 'Forget this invite?',
  'contribR2.inviteEnded': 'Your invite ended on {date}.',
  'contribR2.list.footer': 'This list stays after an invite ends or is forgotten.',
  'contribR2.noInvite':
    'Without an invite, a recording can be played, deleted or withdrawn here, but not sent.',
  'contribR2.play': 'Play',
  'contribR2.play.failed': 'This recording could not be played.',
  'contribR2.recording.help': 'This session is being recorded for Velmo’s listener.',
  'contribR2.send.failed': 'Could not send. {why}',
  'contribR2.send.why.consent': 'The consent text has changed. Read and accept it again first.',
  'contribR2.send.why.invite':
    'Your invite has ended, so it cannot be sent. You can still play or delete it.',
  'contribR2.send.why.network': 'Velmo could not be reached. Try again on Wi-Fi.',
  'contribR2.send.why.other': 'Try again later.',
  'contribR2.send.why.tooLarge': 'The recording is too long to send.',
  'contribR2.send.why.tooMany': 'Too many recordings were sent today. Try again tomorrow.',
  'contribR2.stop': 'Stop',
  'contribR2.unanswered':
    'The last send had no answer, so Velmo may have it. Send again to check, or Withdraw.',
  'contribR2.withdraw': 'Withdraw',
  'contribR2.withdraw.body': 'Velmo deletes its copy, and this phone’s copy is removed too.',
  'contribR2.withdraw.title': 'Withdraw this recording?',
  'contribR2.withdrawing': 'Withdrawing: deleting Velmo’s copy…',
  'contribR2.withdrawn': 'Withdrawn. Velmo’s copy and this phone’s are deleted.',
  'contribR2.recording': 'Recording',
  'contribR2.send.why.inviteRefused': `Velmo did not accept this invite. Write to ${SUPPORT_EMAIL}.`,
  'contribR2.send.why.unreadable': `Velmo could not read what this phone sent. Try again; if it happens again, write to ${SUPPORT_EMAIL} with its receipt.`,
  'contribR2.withdraw.clock': `Nothing was deleted: this phone’s date or time is wrong. Set it and try again, or write to ${SUPPORT_EMAIL} with receipt {receipt}.`,
  'contribR2.withdraw.failed': `Velmo’s copy could not be reached, and nothing was deleted. Try again later, or write to ${SUPPORT_EMAIL} with receipt {receipt}.`,
  'contribR2.withdraw.refused': `Velmo did not accept this phone’s request, and nothing was deleted. Trying again will not help: write to ${SUPPORT_EMAIL} with receipt {receipt}.`,
  'contribR2.notKept':
    'The recording could not be kept: this phone may be out of space. Your report is safe.',
} as const;
