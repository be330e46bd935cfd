/** How far a node of a slide's effects is, and where it can go from there. */

/** Frozen is over, with what it has changed. */
export type NodeState = 'Unresolved' | 'Resolved' | 'Active' | 'Frozen' | 'Ended';

/** What stays of an effect when it is over. */
export type FillMode = 'Remove' | 'Freeze' | 'Hold' | 'Transition';
/** Whether what is over can begin again. */
export type RestartMode = 'Always' | 'WhenNotActive' | 'Never';

interface Modes {
	fillMode: FillMode;
	restartMode: RestartMode;
}

export function mayFollow(from: NodeState, to: NodeState, { fillMode, restartMode }: Modes): boolean {
	const begins = to === 'Resolved' || to === 'Active';
	switch (from) {
		case 'Unresolved':
			return to === 'Resolved' || to === 'Ended';
		case 'Resolved':
			return to === 'Active' || to === 'Ended';
		case 'Active':
			if (begins) return restartMode === 'Always';
			return to === 'Ended' || (to === 'Frozen' && fillMode !== 'Remove');
		case 'Frozen':
		case 'Ended':
			return begins ? restartMode !== 'Never' : to === 'Ended';
	}
}
