/** A rule set as the central unit stores it, with its parts. Unknown members are kept as they come. */

export type RecordTags = Record<string, any>;

export interface ConstantParameter {
  type: 'Constant';
  value: unknown;
}

/** What a function works on: a constant, a state, a property of the event, or a function of its own. */
export interface EquationPart {
  type: string;
  value?: any;
  params?: Record<string, EquationPart>;
}

/** A condition of a rule, or of one of its triggers. Its `type` is an operator or a function. */
export interface ConstraintDto {
  type: string;
  params?: Record<string, EquationPart>;
  tags?: RecordTags;
}

export interface TriggerDto {
  type: string;
  /** A link to the capability that raises the event. */
  source?: string;
  eventType?: string;
  conditions?: ConstraintDto[];
  /** The rest belongs to triggers that plug-ins make up, such as a time of day. */
  subtype?: string;
  properties?: Record<string, any>;
  namespace?: string;
  tags?: RecordTags;
}

export interface ActionDto {
  id?: string;
  type: string;
  namespace?: string;
  target: string;
  /** Constants, or functions that the unit works out when the rule runs. */
  params?: Record<string, EquationPart>;
  tags?: RecordTags;
}

export interface RuleDto {
  id: string;
  triggers?: TriggerDto[];
  constraints?: ConstraintDto[];
  actions?: ActionDto[];
  conditionsEvaluationDelay?: number;
  tags?: RecordTags;
}

export interface InteractionDto {
  id: string;
  name: string;
  tags?: RecordTags;
  created?: string;
  modified?: string;
  freezeTime?: number;
  rules: RuleDto[];
  validFrom?: string;
  validTo?: string;
  isInternal?: boolean;
}
