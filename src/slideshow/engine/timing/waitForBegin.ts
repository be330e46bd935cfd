/** Puts the beginning of a node where it waits. For a step of who presents it waits in the node itself. */

import { console } from '../../../core/console';
import type { TimedEvent } from '../clock/events';
import type { SlideOfEffects } from '../SlideOfEffects';
import { EventTrigger, type Timing, TimingType } from './Timing';

export function waitForBegin(
	{ type, trigger, baseId }: Timing,
	event: TimedEvent,
	{ context, eventMultiplexer, nodes }: SlideOfEffects,
): void {
	const source = nodes.get(baseId);
	if (type === TimingType.Offset) context.timerEventQueue.addEvent(event);
	else if (trigger === EventTrigger.OnNext) return;
	else if (trigger === EventTrigger.OnClick && baseId) eventMultiplexer.registerEvent(trigger, baseId, event);
	else if (type === TimingType.SyncBase && source) eventMultiplexer.registerEvent(trigger, source.id, event);
	else console.warn(`An effect of a slide never begins: it waits for event ${trigger} of "${baseId}"`);
}
