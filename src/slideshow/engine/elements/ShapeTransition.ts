import type { TransitionFilterInfo } from '../../transition/TransitionFilterInfo';

/** The moment of an object that comes or goes, from 0 to 1. */
export interface ShapeTransition {
	readonly info: TransitionFilterInfo;
	readonly time: number;
}
