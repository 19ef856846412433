// Making and joining a workspace, and the calls that change one or its members.
import "app/account/onboarding/fx";
import "app/dashboard/workspace/fx";
import "app/dashboard/workspace/guests";
