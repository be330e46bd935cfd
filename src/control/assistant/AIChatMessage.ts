/** What stands in a conversation with the assistant. */

import type { AssistantTask, OutlineSlide } from '../../protocol/assistant';

export interface AIChatMessage {
	role: 'user' | 'assistant';
	/** What the model reads, or has written. */
	content: string;
	/** What people read, where that is something else. */
	displayContent?: string;
	/** The selection that went with it, as Markdown. */
	selectedText?: string;
	/** What people have pressed before they wrote it. */
	task?: AssistantTask;
	/** In Base64. */
	imageData?: string;
	isError?: boolean;
	/** The model hears nothing of it until people agree. */
	withheld?: boolean;
	card?: Card;
}

/** A question of the assistant. Once it is decided, or its request has ended, only its text is left. */
export type Card = ApprovalCard | DiagnosisCard | OutlineCard;

interface Decidable {
	decided?: boolean;
}

interface ApprovalCard extends Decidable {
	kind: 'approval';
	requestId: string;
	/** The proposed step would change the document, and not only read it. */
	modifies: boolean;
}

/** Cells would be sent that nobody has selected. */
interface DiagnosisCard extends Decidable {
	kind: 'diagnosis';
	request: AIChatMessage;
}

export interface OutlineCard extends Decidable {
	kind: 'outline';
	requestId: string;
	title: string;
	/** As people have changed them, in their order. */
	slides: DraftSlide[];
	/** The design that people have picked; none is no design. */
	design?: string;
	offersDesigns: boolean;
}

export interface DraftSlide extends OutlineSlide {
	/** They come back where people leave nothing. */
	proposed: Pick<OutlineSlide, 'title' | 'gist'>;
}

/** Said to the model; all else only stands there. */
export function isForModel({ imageData, isError, card, withheld }: AIChatMessage): boolean {
	return !(imageData || isError || card || withheld);
}
