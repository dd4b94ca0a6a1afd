import { SUPPORT_EMAIL } from '@/core/text/addresses';

export const contribR2 = {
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
