import { ClassicConnectorCreateContext } from './ClassicConnectorCreateContext';
import type { ModeClass } from './ClassicCreateContext';
import { ClassicFormControlCreateContext } from './ClassicFormControlCreateContext';
import { ClassicLineCreateContext } from './ClassicLineCreateContext';
import { ClassicPathCreateContext } from './ClassicPathCreateContext';
import { ClassicShapeCreateContext } from './ClassicShapeCreateContext';
import { ClassicTextCreateContext } from './ClassicTextCreateContext';

/** What can be made on a page that is drawn from its objects. No command is made by two of them. */
export const creationModes: readonly ModeClass[] = [
	ClassicShapeCreateContext,
	ClassicTextCreateContext,
	ClassicLineCreateContext,
	ClassicConnectorCreateContext,
	ClassicPathCreateContext,
	ClassicFormControlCreateContext,
];
